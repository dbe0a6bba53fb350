using System.Globalization;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The speech bubble of the player's follower.</summary>
public sealed class FollowerOverHeadComp : HUDUIComp
{
    readonly BusHandlers busHandlers;

    // Added to the text's height, in pixels.
    readonly float offsetY = 5 * UIRoot.ScaleFactorBaseOn720;

    ImageView? bgImg;
    TextView? countTxt;

    // A row of the talk table; 0 for none.
    int id;

    // In seconds.
    int showTime = 10;

    // Server time in milliseconds.
    long lastShowTime;

    public FollowerOverHeadComp() : base("followerhud")
    {
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.ShowFollowerTalk, SetContent)] };
        busHandlers.Register();
    }

    /// <summary>Starts a talk. An overhead that is idle in its pool has no follower, and ignores the message.</summary>
    /// <param name="obj">The talk id, as any kind of number.</param>
    public void SetContent(int command, object? obj)
    {
        if (!isShow || actor == null) return;
        id = Convert.ToInt32(obj, CultureInfo.InvariantCulture);
        Show(actor);
    }

    public override void Show(Actor actor)
    {
        base.Show(actor);
        if (id != 0) lastShowTime = TimeManager.Instance.NowTime;
    }

    public override void OnLateProcess()
    {
        if (!IsPanelShowing()) return;
        if (actor.IsAlive() && TimeManager.Instance.NowTime - lastShowTime <= showTime * 1000L) Follow();
        else hudComp?.Hide();
    }

    /// <summary>Keeps the bubble in front of the names, also of those that appear after it.</summary>
    internal override void Follow()
    {
        base.Follow();
        if (hudComp?.GameObj?.Transform is { Parent.Children: [.., var front] } bubble && front != bubble)
        {
            bubble.SiblingIndex = int.MaxValue;
        }
    }

    private protected override void FindElements(UICompInstance panel)
    {
        countTxt = panel.GetTextViewByID("content_txt");
        bgImg = panel.GetImageViewByID("bg");
    }

    private protected override void Release()
    {
        busHandlers.Remove();
        countTxt = null;
        bgImg = null;
        base.Release();
    }

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        if (id == 0)
        {
            panel.Hide();
            return;
        }
        showTime = (int)FollowerTalkTable.GetFollowerTalkTableEContByID(id, "time");
        overHeadContent = TextTable.GetTextByID((int)FollowerTalkTable.GetFollowerTalkTableEContByID(id, "text"));
        countTxt?.SetText(overHeadContent ?? "");
        SetHeight();
    }

    void SetHeight()
    {
        if (countTxt != null) bgImg?.SetSize(bgImg.GetSize() with { Y = countTxt.GetTextPreferHeigth() + offsetY });
    }
}
