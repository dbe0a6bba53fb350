using Vorn.Core;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>What a message box shows. An empty label leaves the button its own.</summary>
[ForScripts]
public sealed class ShowMsgBoxReq
{
    /// <summary>2: confirm and cancel; otherwise one button in the middle.</summary>
    public int buttonCount { get; set; }
    public string? title { get; set; }
    public string? content { get; set; }
    public string? okBtnText { get; set; }
    public string? cancelBtnText { get; set; }

    /// <summary>Gets 1 for confirm, 2 for cancel, 0 when the box was closed or the player tapped beside it.</summary>
    public BaseDelegate<int>? clickCallback { get; set; }
}

/// <summary>Shows one box at a time; the next one takes its place.</summary>
public sealed class MsgBoxManager
{
    [ForScripts]
    public static MsgBoxManager Instance => Shared.Of<MsgBoxManager>();

    /// <summary>The box that is shown.</summary>
    internal ShowMsgBoxReq? Request { get; private set; }

    public void Init() { }

    [ForScripts]
    public void ShowMsgBox(ShowMsgBoxReq req)
    {
        MainUpdate.Instance.HideReconnectTipView();
        if (Request == null) NotificationManager.Instance.PostCommand(NoticeCommand.COMMON_POP_UP_TIP_OPEN);
        Request = req;
        MainUpdate.Instance.AddComponent<MsgBoxView>();
    }

    public void Destroy()
    {
        if (Request == null) return;
        Request = null;
        NotificationManager.Instance.PostCommand(NoticeCommand.COMMON_POP_UP_TIP_CLOSE);
    }

    internal void Answer(int button)
    {
        var answered = Request;
        Destroy();
        answered?.clickCallback?.Invoke(button);
    }
}
