using Vorn.Core;

namespace Vorn.UI;

/// <summary>Suspends the HUD and the main camera while a full-screen panel covers them.</summary>
public sealed class FullScreenUIWatcher
{
    bool isOpen, chatViewOpen;

    static NotificationManager Bus => NotificationManager.Instance;

    public void Init()
    {
        Bus.AddCommand(NoticeCommand.FULL_SCREEN_UI_OPEN, OnOpen);
        Bus.AddCommand(NoticeCommand.FULL_SCREEN_UI_ClOSE, OnClose);
        Bus.AddCommand(NoticeCommand.CHAT_VIEW_OPEN, OnChatOpen);
        Bus.AddCommand(NoticeCommand.CHAT_VIEW_CLOSE, OnChatClose);
    }

    public void Destroy()
    {
        Bus.RemoveCommand(NoticeCommand.FULL_SCREEN_UI_OPEN, OnOpen);
        Bus.RemoveCommand(NoticeCommand.FULL_SCREEN_UI_ClOSE, OnClose);
        Bus.RemoveCommand(NoticeCommand.CHAT_VIEW_OPEN, OnChatOpen);
        Bus.RemoveCommand(NoticeCommand.CHAT_VIEW_CLOSE, OnChatClose);
    }

    public bool IsFullScreenUIOpen() => isOpen;

    public bool IsChatViewOpen() => chatViewOpen;

    void OnOpen(string command)
    {
        if (isOpen) return;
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

    void OnChatClose(string command)
    {
        chatViewOpen = false;
        CheckBattle();
    }

    /// <summary>Starts the idle check that puts the player into auto-battle.</summary>
    static void CheckBattle() => ActorManager.Instance.Player?.ActStateControl?.StartCheckOLBattle();
}
