using Vorn.Core;

namespace Vorn.UI;

/// <summary>Halts what a full-screen panel covers: the head-up display and the world's camera.</summary>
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

    /// <summary>A player who does nothing now begins to fight by himself after a while.</summary>
    static void CheckBattle() => ActorManager.Instance.Player?.ActStateControl?.StartCheckOLBattle();
}
