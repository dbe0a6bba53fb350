/*
 * Routes the host's JSON events into the game. OnCreated registers CallFromNative as the shell's
 * receiver. Screen events go to AdaptScreen and other events to NotificationManager; the switch
 * then handles those that concern the account SDK, of which two start the hot update.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Receives events from the host. Starts the hot update once the host's account SDK is ready.</summary>
public sealed class ReceiveNativeMessage : Component
{
    /// <param name="content">JSON with "msgName" and "data"; anything else is logged and changes nothing.</param>
    public void CallFromNative(string content)
    {
        // The same JSON is read as two types, because "data" holds screen measurements in one
        // event and the partner id in another. Both reads must succeed, whatever the event.
        if (Records.Read<NativMessage>(content) is not { } message || Records.Read<InitCallBackMessage>(content) is not { } start)
        {
            App.Log.Error($"Malformed host event of {content.Length} characters.");
            return;
        }
        if (!MainUpdate.Instance.IsVideoFinish) CustomDebug.Log2File($"CallFromNative ,msgName:{message.msgName}", LogLevel.Info);
        if (message.msgName == "SCREEN_ADAPATION") AdaptScreen(message.data); // sic
        else NotificationManager.Instance.PostMessage(ENotificationInfo.CallFromNative, content);
        switch (message.msgName)
        {
            case "INIT_CALLBACK":
                Consult.SetSDKInitState(true);
                // Set before the update starts, so that GetChannel already returns the partner id
                // there, unless a manual override is set.
                NativeInterfaceHelp.ChannelId = start.data.partner_id;
                StartResServerUpdate();
                break;
            case "SDK_INIT_SUCCESS_CALLBACK":
                Consult.SetSDKInitState(true);
                StartResServerUpdate();
                break;
            case "INIT_FAILURE":
                CustomDebug.LogError("SDK初始化失败,关闭游戏");
                MainUpdate.Instance.Destroy();
                App.Quit();
                break;
            case "LOGIN_CALLBACK" or "LOGOUT_CALLBACK":
                Consult.SetSDKInitState(message.msgName == "LOGIN_CALLBACK");
                break;
        }
    }

    public void StartResServerUpdate()
    {
        var main = MainUpdate.Instance;
        CustomDebug.Log2File($"StartResServerUpdate ,isGameInited:{main.IsGameInited()}", LogLevel.Info);
        // The host may be ready before the game is; the start is then left to MainUpdate.
        if (main.IsGameInited()) main.StartResServerUpdate();
        else main.SetDelayStartResServerUpdate();
    }

    protected override void OnCreated()
    {
        // The receiver must be in place before the host is queried, or an immediate answer would
        // be lost.
        App.Shell.Receiver = CallFromNative;
        NativeInterfaceHelp.CallNative("GetScreenAdapationInfo", ""); // sic
    }

    protected override void OnDestroyed() => App.Shell.Receiver = null;

    /// <summary>A notch height from the device table takes precedence over the host's measurement.</summary>
    static void AdaptScreen(ScreenData screen)
    {
        if (Config.bannerHeight < 1) MainUpdate.Instance.RefreshScreenSetting(screen.height);
        else CustomDebug.Log($"{Consult.GetDeviceModelInfo()}已配表适配,刘海高度:{Config.bannerHeight}");
    }
}
