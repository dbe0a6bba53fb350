/*
 * Fills the overhead panel of a gather point or totem from the actor's data. Show copies the name
 * and the totem's row into fields before it calls base.Show, so that they are ready when SetData
 * fills the panel. From then on OnLateProcess follows the actor, rebuilds the state line when
 * occupants or guild change, and refreshes countdown and hint about once a second.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>A gather point's name and the guild that gathers it. A totem adds its occupants, a hint and a countdown.</summary>
public sealed class CollectionOverHeadComp() : HUDUIComp("common_collect_hud")
{
    const string textID = "name_txt", clickID = "click_txt", clickImg = "click_img", timeID = "time_txt", stateID = "state_txt";
    const int CountdownTextId = 734018, GuildTextId = 1239327;

    // Text ids from the totem's row.
    uint unoccupiedText, occupiedText;

    // The number of slots at the totem; 0 if the actor is not a totem.
    uint OccupantNum;

    // What the state line was last built from.
    (int Occupants, string? Guild) shownState;

    // Game time at which the countdown and the hint were last refreshed.
    float lastShowTime;

    /// <summary>
    /// The table text marks the clock with %s, but the formatter needs {0}. A missing text leaves
    /// the clock alone.
    /// </summary>
    static string addText => TextTable.GetTextByID(CountdownTextId)?.Replace("%s", "{0}") ?? "{0}";

    bool IsTotem => OccupantNum != 0;

    /// <summary>
    /// For example, 3725.9 seconds are floored to 3725 and give 01:02:05 inside the text.
    /// </summary>
    public string ChangeFloatTimeToDspTimeString(float time) => CountDownOverHeadComp.ChangeFloatTimeToDspTime(time, addText);

    public override void Show(Actor actor)
    {
        var totemId = actor.ActData.totemId;
        overHeadContent = CollectionData.GetShowName(actor, actor.ActData.NickName ?? "");
        unoccupiedText = Cell("unoccupiedText");
        occupiedText = Cell("occupiedText");
        OccupantNum = Cell("OccupantNum");
        base.Show(actor);

        // Without a totem id each cell is 0, and OccupantNum 0 switches off occupancy, countdown
        // and hint.
        uint Cell(string field) => totemId > 0 ? TotemTable.GetTotemEContByID(totemId, field) : 0;
    }

    public override void ResetShow(Actor actor)
    {
        base.ResetShow(actor);
        // Name and totem cells are cached in fields, so only another Show picks up changed data.
        Show(actor);
    }

    public override void OnLateProcess()
    {
        if (actor == null || hudComp is not { IsLoaded: true } panel) return;
        Follow();
        var data = actor.ActData;
        if (shownState != (data.totemOccupantNum, data.collectguildName)) ShowState(panel, data);
        if (IsTotem && App.Current.Clock.Time - lastShowTime >= 1) ShowCountdownAndHint(panel, data);
    }

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        panel.SetTextByID(textID, overHeadContent);
        ShowState(panel, owner.ActData);
        ShowCountdownAndHint(panel, owner.ActData);
    }

    static string ReplaceFirst(string text, string placeholder, string value) =>
        text.IndexOf(placeholder, StringComparison.Ordinal) is >= 0 and var at
            ? string.Concat(text.AsSpan(0, at), value, text.AsSpan(at + placeholder.Length))
            : text;

    void ShowState(UICompInstance panel, ActorData data)
    {
        // Stored before the line is built, so OnLateProcess does not rebuild it until the pair
        // changes again.
        shownState = (data.totemOccupantNum, data.collectguildName);
        var line = StateLine(shownState.Occupants, shownState.Guild);
        panel.SetIDActive(stateID, line != null);
        panel.SetTextByID(stateID, line);
    }

    /// <summary>A gathering guild replaces the occupancy. Returns null if there is neither.</summary>
    string? StateLine(int occupants, string? guildName)
    {
        if (!string.IsNullOrEmpty(guildName))
        {
            return ReplaceFirst(TextTable.GetTextByID(GuildTextId) ?? "", "%s", TextTool.WithoutMarkup(guildName));
        }
        if (!IsTotem) return null;
        var text = TextTable.GetTextByID((int)(occupants == 0 ? unoccupiedText : occupiedText)) ?? "";
        // With 2 occupants and 5 slots, "%s/%s" becomes "2/5"; with none, the unoccupied text
        // stays as it is.
        return occupants > 0 ? ReplaceFirst(text, "%s/%s", $"{occupants}/{OccupantNum}") : text;
    }

    void ShowCountdownAndHint(UICompInstance panel, ActorData data)
    {
        lastShowTime = App.Current.Clock.Time;
        var secondsLeft = IsTotem ? BossManager.Instance.GetRefreshTime(data.collectBossId) : 0;
        // Hidden below one second, so the clock never reads 00:00:00.
        panel.SetIDActive(timeID, secondsLeft >= 1);
        if (secondsLeft >= 1) panel.SetTextByID(timeID, ChangeFloatTimeToDspTimeString(secondsLeft));

        // Without a player the comparison with null is true, so a totem still shows the hint.
        var canOccupy = IsTotem && ActorManager.Instance.Player?.ActData.totemOccpuant != 1;
        panel.SetIDActive(clickID, canOccupy);
        panel.SetIDActive(clickImg, canOccupy);
    }
}
