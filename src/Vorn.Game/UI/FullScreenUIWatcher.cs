/*
 * Listens for open and close commands between Init and Destroy and keeps one flag for full-screen
 * panels and one for the chat view. Only the full-screen flag drives the HUD and the camera;
 * closing either view starts the idle check.
 */
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Suspends the HUD and the main camera while a full-screen panel covers them.</summary>
public sealed class FullScreenUIWatcher
{
    readonly BusHandlers busHandlers;
    bool isOpen, chatViewOpen;

    public FullScreenUIWatcher() => busHandlers = new BusHandlers
    {
        Commands =
        [
            (NoticeCommand.FULL_SCREEN_UI_OPEN, OnOpen),
            (NoticeCommand.FULL_SCREEN_UI_ClOSE, OnClose),
            (NoticeCommand.CHAT_VIEW_OPEN, OnChatOpen),
            (NoticeCommand.CHAT_VIEW_CLOSE, OnChatClose),
        ],
    };

    public void Init() => busHandlers.Register();

    public void Destroy() => busHandlers.Remove();

    public bool IsFullScreenUIOpen() => isOpen;

    public bool IsChatViewOpen() => chatViewOpen;

    void OnOpen(string command)
    {
        if (isOpen) return;
        // Set before the calls below, so that code they run already sees the new state. It is a
        // flag and not a count: after two opens, the first close resumes the HUD.
        isOpen = true;
        HUDManager.Instance.DoWhenFullScreenUIOpen();
        CamManager.Instance.HideMainCam();
    }

    void OnClose(string command)
    {
        if (!isOpen) return;
        isOpen = false;
        HUDManager.Instance.DoWhenFullScreenUIClose();
        CamManager.Instance.ShowMainCam();
        CheckBattle();
    }

    void OnChatOpen(string command) => chatViewOpen = true;

    /// <summary>
    /// Has no guard like OnClose, so each close command starts the check, even while a full-screen
    /// panel is open.
    /// </summary>
    void OnChatClose(string command)
    {
        chatViewOpen = false;
        CheckBattle();
    }

    /// <summary>Starts the idle check that puts the player into auto-battle.</summary>
    static void CheckBattle() => ActorManager.Instance.Player?.ActStateControl?.StartCheckOLBattle();
}
