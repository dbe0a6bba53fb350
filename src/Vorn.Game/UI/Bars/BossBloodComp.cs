/*
 * Drives the boss bar from the target's live data. Show may come before or after the panel has
 * loaded: it stores the target, and RefreshAll runs from both Show and CompLoaded, so whichever
 * comes last fills the bar. After that, Update follows the health in each call, while name, anger
 * and portrait are written only by RefreshAll or when their own trigger arrives. The health goes
 * either to ShowLines or to ShowTotal, and each of them hides what the other shows. The remembered
 * values keep texts from being rewritten, so RefreshAll has to reset them first.
 */
using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The bar of the boss being fought. A guild boss shows its total health instead of lines.</summary>
public sealed class BossBloodComp
{
    const int GuildBossDupGroup = 5001, TotalBarImage = 81051;

    /// <summary>The speed of the fill's wave, in bar lengths per second.</summary>
    const float WaveSpeed = -0.03f;

    /// <summary>Behind the buttons of the main screen, and in front of the ground.</summary>
    const int TouchLevel = ViewTrigger.MAIN_VIEW + 1;

    readonly BusHandlers busHandlers;
    UICompInstance uiPnl;
    /// <summary>
    /// Null until CompLoaded has looked them up, which is why they are used with null checks.
    /// </summary>
    ImageView? hpImageComp, hpImageTotalNumComp, targetImageComp, targetImageBgComp;
    TextView? nameComp, hpTextComp, hpTextTotalNumComp, angerTextComp, targetLvlComp;
    Actor? target;
    bool bShow, hasTotalImage;
    int lineCount = 1, crossServerTerritoryId;

    // What the texts show, so that they are formatted only when it changes.
    HPState? hpState;
    int lastLinesLeft, lastLevel;

    public BossBloodComp()
    {
        // The returned instance takes Show and Hide calls while the panel is loading; CompLoaded
        // then stores the loaded one.
        uiPnl = UICompInstanceManager.Instance.RequestRes("targetblood", CompLoaded, needSelfCanvas: true);
        busHandlers = new BusHandlers
        {
            Commands = [(NoticeCommand.DUP_OVER, OnReceiveClose), (NoticeCommand.ACTIVITY_UPDATE, OnReceiveActivity)],
        };
        busHandlers.Register();
    }

    static NotificationManager Bus => NotificationManager.Instance;

    static bool IsGuildBoss => LevelManager.Instance.DupGroup == GuildBossDupGroup;

    public void Show(Actor target)
    {
        bShow = true;
        this.target = target;
        // BossHealth divides by this count, so a count of 0 or an actor that is not a monster
        // gives 1.
        lineCount = Math.Max((target.ActData as OnLineMonsterData)?.BossBloodLine ?? 0, 1);
        uiPnl.Show();
        // Start from empty, so that no trail leads from the previous boss's health.
        hpImageComp?.SetPercentSize(null);
        RefreshAll();
        Bus.PostCommand(NoticeCommand.BOSS_BLOOD_SHOW);
    }

    /// <summary>
    /// Returns early while hidden, so the hide command is posted once per showing, although
    /// BloodUIManager calls this in each update while the bars are switched off.
    /// </summary>
    public void Hide()
    {
        if (!bShow) return;
        uiPnl.Hide();
        bShow = false;
        target = null;
        Bus.PostCommand(NoticeCommand.BOSS_BLOOD_HIDE);
    }

    public void Update()
    {
        // Show sets bShow and target together and Hide clears both, so target is not null after
        // this check.
        if (!bShow) return;
        // A reconnection replaces the actor, and a map change removes it.
        target = ActorManager.Instance.GetActorByUID(target!.GUID) ?? target;
        // If the lookup found no actor, the old one was kept, and its flag decides whether the bar
        // closes.
        if (target.IsDestroy)
        {
            Hide();
            return;
        }
        RefreshHp(target.ActData);
        if (IsGuildBoss) RefreshGuildLevel(target.ActData);
    }

    /// <summary>
    /// The owner has to drop this object afterwards, as BloodUIManager does; the next access then
    /// creates a new one with its own panel and handlers.
    /// </summary>
    public void OnDestroy()
    {
        busHandlers.Remove();
        UICompInstanceManager.Instance.DestroyUIPanel(uiPnl);
    }

    /// <summary>
    /// The id affects only the score that BossCaptions.Name adds to the name. It is kept for later
    /// refreshes and applied at once if a boss is shown.
    /// </summary>
    public void SetCrossServerTerritoryId(int id)
    {
        crossServerTerritoryId = id;
        if (target != null) nameComp?.SetText(BossCaptions.Name(target, id));
    }

    internal void RefreshAll()
    {
        if (target is not { ActData: var data }) return;
        // Forgets what the texts show, so that the calls below write them even if the values are
        // equal. A line count is at least 1, so 0 matches none.
        hpState = null;
        lastLinesLeft = 0;
        lastLevel = -1;

        RefreshHp(data);
        nameComp?.SetText(BossCaptions.Name(target, crossServerTerritoryId));
        angerTextComp?.SetText(BossCaptions.Anger(data));
        if (IsGuildBoss) RefreshGuildLevel(data);
        else targetLvlComp?.SetText(BossCaptions.Level(data));
        RefreshPortrait(data.TypeID);
    }

    void OnReceiveClose(string command) => Hide();

    /// <summary>
    /// An open activity can multiply the anger, so just that text is written again.
    /// </summary>
    void OnReceiveActivity(string command)
    {
        if (target != null) angerTextComp?.SetText(BossCaptions.Anger(target.ActData));
    }

    void CompLoaded(string compName, UICompInstance panel, int? asElemIndex)
    {
        uiPnl = panel;
        hpImageComp = panel.GetImageViewByID("targethp");
        hpImageTotalNumComp = panel.GetImageViewByID("targethp_totalnum");
        targetImageComp = panel.GetImageViewByID("targeticon");
        targetImageBgComp = panel.GetImageViewByID("iconbg");
        nameComp = panel.GetTextViewByID("targetname");
        hpTextComp = panel.GetTextViewByID("hptext");
        hpTextTotalNumComp = panel.GetTextViewByID("hptext_totalnum");
        angerTextComp = panel.GetTextViewByID("targetanger");
        targetLvlComp = panel.GetTextViewByID("targetlvl");
        hpTextComp?.SetAlignment(TextAnchor.MiddleRight);
        // Without touch areas, taps on the bar would walk the player to the ground behind it.
        foreach (var id in (string[])["plate", "iconbg"])
        {
            if (panel.GetElement(id) != null) panel.RegistButtonTrigger2(id, $"{compName}|{id}", TouchLevel, null);
        }
        RefreshAll();
    }

    void RefreshHp(ActorData data)
    {
        // ShowLines and ShowTotal use these two views without a check of their own. A guild boss
        // falls back to lines if the panel lacks the views for the total.
        if (hpImageComp == null || hpTextComp == null) return;
        if (IsGuildBoss && hpTextTotalNumComp != null && hpImageTotalNumComp != null) ShowTotal(data);
        else ShowLines(new BossHealth(data.HP, data.MaxHP, lineCount));
    }

    /// <summary>
    /// With 250 of 1000 health in 10 lines, a line holds 100: two full lines remain behind a
    /// half-filled one, and the text is "X3".
    /// </summary>
    void ShowLines(BossHealth health)
    {
        health.Front.Fill(hpImageComp, health.LineHp, health.HpPerLine);
        hpImageComp!.SetLerpBackColor(health.Back);
        hpImageComp.SetSpeed(WaveSpeed);
        // The fill and colours above are set in each call, because the bar ignores them until its
        // material has loaded. The rest changes only with the number of lines.
        if (health.LinesLeft == lastLinesLeft) return;
        lastLinesLeft = health.LinesLeft;
        hpTextComp!.SetText(string.Create(CultureInfo.InvariantCulture, $"X{lastLinesLeft}"));
        hpImageComp.Show();
        hpTextTotalNumComp?.SetText("");
        hpImageTotalNumComp?.Hide();
    }

    void ShowTotal(ActorData data)
    {
        // After RefreshAll the state is null, which does not compare as true, so the total is
        // written again.
        if (hpState?.IsTheSame(data.HP, data.MaxHP) == true) return;
        hpState = new HPState(data.HP, data.MaxHP);
        // The image is set once per bar; later calls change only its fill.
        if (!hasTotalImage) hpImageTotalNumComp!.SetImage(TotalBarImage);
        hasTotalImage = true;
        hpImageTotalNumComp!.SetImageFill((int)FillMethod.Horizontal, BarColors.Fraction(data.HP, data.MaxHP));
        hpImageTotalNumComp.Show();
        hpTextTotalNumComp!.SetText($"{TextTool.ConvertToBigCount(data.HP, 0)} / {TextTool.ConvertToBigCount(data.MaxHP, 0)}");
        hpTextComp!.SetText("");
        hpImageComp!.Hide();
    }

    void RefreshGuildLevel(ActorData data)
    {
        if (targetLvlComp == null || data.GuildBossLvl == lastLevel) return;
        lastLevel = data.GuildBossLvl;
        targetLvlComp.SetText(lastLevel.ToString(CultureInfo.InvariantCulture));
    }

    void RefreshPortrait(int monsterType)
    {
        if (targetImageComp == null) return;
        if (MonsterTable.GetMonsEContByID(monsterType) is { } monster) targetImageComp.SetImage((int)monster.head);
        if (SnatchTable.GetBossConfigByMosterId(monsterType) is { subclassType: var subclass })
        {
            // Subclasses 1 and 2 select the background state with the same number, and other
            // values select state 0.
            targetImageBgComp?.SetChangeState(subclass is 1 or 2 ? (int)subclass : 0);
        }
    }
}
