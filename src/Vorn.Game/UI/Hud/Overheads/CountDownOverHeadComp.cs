using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>A tombstone's name and the time until it disappears.</summary>
public sealed class CountDownOverHeadComp() : HUDUIComp("tombstone")
{
    const string titleID = "nametext", timeID = "timetext";
    const int SuffixTextId = 7036;

    // Game time at which the clock text was last written.
    float lastShowTime;

    static string? addText => TextTable.GetTextByID(SuffixTextId);

    /// <summary>Formats seconds as hh:mm:ss. The time is not clamped, and hours do not wrap.</summary>
    /// <param name="addText">A format in which {0} stands for the clock.</param>
    public static string ChangeFloatTimeToDspTime(float time, string addText)
    {
        var seconds = Math.Floor(time);
        var (hours, rest) = ((int)Math.Floor(seconds / 3600), seconds % 3600);
        var minutes = (int)Math.Floor(rest / 60);
        var clock = string.Create(CultureInfo.InvariantCulture, $"{hours:D2}:{minutes:D2}:{(int)(rest % 60):D2}");
        return CustomDebug.SafeFormat(addText, clock);
    }

    /// <summary>Returns the clock followed by the tombstone's suffix.</summary>
    public string ChangeFloatTimeToDspTime(float time) => ChangeFloatTimeToDspTime(time, "{0}") + addText;

    public override void OnLateProcess()
    {
        Follow();
        if (App.Current.Clock.Time - lastShowTime >= 1) ShowTime();
    }

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        panel.SetTextByID(titleID, owner.ActData.NickName ?? "");
        ShowTime();
    }

    void ShowTime()
    {
        if (actor?.ActData is not CountDownActorData data) return;
        lastShowTime = App.Current.Clock.Time;
        hudComp?.SetTextByID(timeID, ChangeFloatTimeToDspTime(data.toDestroyTime - (TimeManager.Instance.NowTime / 1000)));
    }
}
