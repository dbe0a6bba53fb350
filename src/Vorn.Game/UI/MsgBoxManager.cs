using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>The content of a message box. An empty button text keeps the button's current label.</summary>
[ForScripts]
public sealed class ShowMsgBoxReq
{
    /// <summary>2: confirm and cancel; otherwise one button in the middle.</summary>
    public int buttonCount { get; set; }
    public string? title { get; set; }
    public string? content { get; set; }
    public string? okBtnText { get; set; }
    public string? cancelBtnText { get; set; }

    /// <summary>Receives 1 for confirm, 2 for cancel, and 0 for the close button or a tap outside the box.</summary>
    public BaseDelegate<int>? clickCallback { get; set; }
}

/// <summary>
/// Shows one message box at a time; a new request replaces the content of the open box. Uses the "msg_tip" panel, or the
/// immediate GUI (<see cref="MsgBoxView"/>) until the element templates have loaded and while the loading screen is shown.
/// </summary>
public sealed class MsgBoxManager
{
    /// <summary>The arguments of <see cref="ShowMsgBoxReq.clickCallback"/>.</summary>
    internal const int Closed = 0, Confirmed = 1, Cancelled = 2;

    const string msgCompName = "msg_tip", bg_img = "bg_img", ok_btn = "ok_btn", mid_ok_btn = "mid_ok_btn";
    const string cancel_btn = "cancel_btn", close_btn = "close_btn", title_txt = "title_txt", content_txt = "content_txt";
    const string ok_btn_txt = "ok_txt", cancel_btn_txt = "cancel_txt";

    /// <summary>The highest touch priority.</summary>
    const int TouchLevel = 1;

    const int OverlaySortingOrder = 100;

    /// <summary>Seconds in which a tap outside a box that has opened by itself was meant for what the box covers.</summary>
    const float LateTapTime = 0.4f;

    UICompInstance? compInstance;
    bool bLoading;
    float openTime;

    [ForScripts]
    public static MsgBoxManager Instance => Shared.Of<MsgBoxManager>();

    /// <summary>The request being shown or loaded; null when no box is open.</summary>
    internal ShowMsgBoxReq? Request { get; private set; }

    /// <summary>True if no panel can be seen, so <see cref="MsgBoxView"/> must draw the box.</summary>
    internal bool UsesImmediateGui => compInstance == null || App.Current.RenderPipeline.IsCovered;

    public void Init() { }

    [ForScripts]
    public void ShowMsgBox(ShowMsgBoxReq req)
    {
        MainUpdate.Instance.HideReconnectTipView();
        var isOpen = Request != null;
        Request = req;
        if (!isOpen) Open();
        if (compInstance != null) Fill(compInstance, req);
    }

    public void Destroy()
    {
        if (Request != null) RecycleComp();
    }

    public void RecycleComp()
    {
        Request = null;
        // The dimming overlay is only shown once the panel has loaded.
        if (compInstance != null && !bLoading) BlackImgManager.Instance.HideBlackImg();
        UICompInstanceManager.Instance.Recycle(compInstance);
        compInstance = null;
        bLoading = false;
        NotificationManager.Instance.PostCommand(NoticeCommand.COMMON_POP_UP_TIP_CLOSE);
    }

    public void ReleaseButton(string btnID, Vector2 pos)
    {
        if (btnID is ok_btn or mid_ok_btn) CloseWithResult(Confirmed);
        else if (btnID == cancel_btn) CloseWithResult(Cancelled);
        else if (btnID == close_btn) CloseWithResult(Closed);
    }

    public void OutSide(string btnID, Vector2 pos)
    {
        if (btnID == bg_img && App.Current.Clock.Time - openTime >= LateTapTime) CloseWithResult(Closed);
    }

    /// <summary>Closes the box before invoking the callback, so that the callback can open another box.</summary>
    internal void CloseWithResult(int button)
    {
        var request = Request;
        Destroy();
        request?.clickCallback?.Invoke(button);
    }

    static void Fill(UICompInstance panel, ShowMsgBoxReq req)
    {
        if (req.buttonCount is >= 0 and <= 2)
        {
            var hasTwoButtons = req.buttonCount == 2;
            panel.SetIDActive(mid_ok_btn, !hasTwoButtons);
            panel.SetIDActive(cancel_btn, hasTwoButtons);
            panel.SetIDActive(ok_btn, hasTwoButtons);
            if (!string.IsNullOrEmpty(req.okBtnText))
            {
                if (hasTwoButtons) panel.SetTextByID(ok_btn_txt, req.okBtnText);
                else panel.SetButtonText(mid_ok_btn, req.okBtnText);
            }
            if (hasTwoButtons && !string.IsNullOrEmpty(req.cancelBtnText))
            {
                panel.SetTextByID(cancel_btn_txt, req.cancelBtnText);
            }
        }
        panel.SetTextByID(title_txt, req.title);
        panel.SetTextByID(content_txt, req.content);
    }

    void Open()
    {
        NotificationManager.Instance.PostCommand(NoticeCommand.COMMON_POP_UP_TIP_OPEN);
        MainUpdate.Instance.AddComponent<MsgBoxView>();
        if (!UIManager.Instance.CanShowPanels) return;
        bLoading = true;
        compInstance = UICompInstanceManager.Instance.RequestRes(msgCompName, OnCompLoaded, needSelfCanvas: true);
    }

    void OnCompLoaded(string name, UICompInstance panel, int? index)
    {
        compInstance = panel;
        bLoading = false;
        openTime = App.Current.Clock.Time;
        panel.Show();
        BlackImgManager.Instance.ShowBlackImg(OverlaySortingOrder, msgCompName);
        foreach (var button in (string[])[ok_btn, mid_ok_btn, cancel_btn, close_btn])
        {
            panel.RegistButtonTrigger(button, TouchLevel, null, OnRelease: ReleaseButton);
        }
        panel.RegistButtonTrigger(bg_img, TouchLevel, null, OnOutSide: OutSide);
    }
}
