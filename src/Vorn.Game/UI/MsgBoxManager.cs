using System.Numerics;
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

/// <summary>
/// Shows one box at a time; a new request takes over the box that is open. It is the panel "msg_tip", or, while the templates of
/// panels aren't there yet, a picture of the immediate GUI.
/// </summary>
public sealed class MsgBoxManager
{
    const string msgCompName = "msg_tip", bg_img = "bg_img", ok_btn = "ok_btn", mid_ok_btn = "mid_ok_btn";
    const string cancel_btn = "cancel_btn", close_btn = "close_btn", title_txt = "title_txt", content_txt = "content_txt";
    const string ok_btn_txt = "ok_txt", cancel_btn_txt = "cancel_txt";

    /// <summary>Before all others.</summary>
    const int TouchLevel = 1;

    const int Dimming = 100;

    UICompInstance? compInstance;
    bool bLoading;

    [ForScripts]
    public static MsgBoxManager Instance => Shared.Of<MsgBoxManager>();

    /// <summary>What the box shows that is open, or about to be.</summary>
    internal ShowMsgBoxReq? Request { get; private set; }

    /// <summary>The immediate GUI has to draw it.</summary>
    internal bool IsDrawn => compInstance == null;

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
        // While it loads, there is no dimming yet.
        if (compInstance != null && !bLoading) BlackImgManager.Instance.HideBlackImg();
        UICompInstanceManager.Instance.Recycle(compInstance);
        (compInstance, bLoading) = (null, false);
        NotificationManager.Instance.PostCommand(NoticeCommand.COMMON_POP_UP_TIP_CLOSE);
    }

    public void ReleaseButton(string btnID, Vector2 pos)
    {
        if (btnID is ok_btn or mid_ok_btn) Answer(1);
        else if (btnID == cancel_btn) Answer(2);
        else if (btnID == close_btn) Answer(0);
    }

    public void OutSide(string btnID, Vector2 pos)
    {
        if (btnID == bg_img) Answer(0);
    }

    /// <summary>Closes the box first: whoever hears of it may open the next one.</summary>
    internal void Answer(int button)
    {
        var answered = Request;
        Destroy();
        answered?.clickCallback?.Invoke(button);
    }

    static void Fill(UICompInstance panel, ShowMsgBoxReq req)
    {
        if (req.buttonCount is >= 0 and <= 2)
        {
            var two = req.buttonCount == 2;
            panel.SetIDActive(mid_ok_btn, !two);
            panel.SetIDActive(cancel_btn, two);
            panel.SetIDActive(ok_btn, two);
            if (!string.IsNullOrEmpty(req.okBtnText))
            {
                if (two) panel.SetTextByID(ok_btn_txt, req.okBtnText);
                else panel.SetButtonText(mid_ok_btn, req.okBtnText);
            }
            if (two && !string.IsNullOrEmpty(req.cancelBtnText)) panel.SetTextByID(cancel_btn_txt, req.cancelBtnText);
        }
        panel.SetTextByID(title_txt, req.title);
        panel.SetTextByID(content_txt, req.content);
    }

    void Open()
    {
        NotificationManager.Instance.PostCommand(NoticeCommand.COMMON_POP_UP_TIP_OPEN);
        if (!UIManager.Instance.CanShowPanels)
        {
            MainUpdate.Instance.AddComponent<MsgBoxView>();
            return;
        }
        bLoading = true;
        compInstance = UICompInstanceManager.Instance.RequestRes(msgCompName, OnCompLoaded, needSelfCanvas: true);
    }

    void OnCompLoaded(string name, UICompInstance panel, int? index)
    {
        (compInstance, bLoading) = (panel, false);
        panel.Show();
        BlackImgManager.Instance.ShowBlackImg(Dimming, msgCompName);
        foreach (var button in (string[])[ok_btn, mid_ok_btn, cancel_btn, close_btn])
        {
            panel.RegistButtonTrigger(button, TouchLevel, null, OnRelease: ReleaseButton);
        }
        panel.RegistButtonTrigger(bg_img, TouchLevel, null, OnOutSide: OutSide);
    }
}
