using System.Globalization;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Connection, application and device.
public static partial class StaticModuleFunc
{
    /// <summary>The clipboard.</summary>
    [ForScripts]
    public static string SystemCopyData
    {
        get => App.Current.Input.Clipboard;
        set => App.Current.Input.Clipboard = value ?? "";
    }

    /// <param name="callback">Told once whether it worked; the player has seen why not.</param>
    [ForScripts]
    public static void Connect(string host, int port, bool isIp, BaseDelegate<bool>? callback) =>
        NetworkManager.Instance.Connect(host, port, isIp, connected =>
        {
            if (!connected) ShowConnectFailed();
            callback?.Invoke(connected);
        });

    [ForScripts]
    public static bool IsConnect() => NetworkManager.Instance.IsConnect;

    [ForScripts]
    public static void DisConnect() => NetworkManager.Instance.Disconnect();

    [ForScripts]
    public static void SetNeedReconnectState(bool isNeed) => NetworkManager.Instance.SetNeedReconnectState(isNeed);

    [ForScripts]
    public static void SetSession(string session) => UserDataManager.Instance.Session = session;

    [ForScripts]
    public static PlayerActorInfo GetUserData() => UserDataManager.Instance.playerActorInfo;

    public static void SetCurrentBabyId(int id) => UserDataManager.Instance.BabyId = id;

    public static void SetCurrentSex(int sex) => UserDataManager.Instance.Sex = sex;

    /// <summary>Asks the server for something that only testers may: it takes the text as a chat message.</summary>
    [ForScripts]
    public static void SendGMCommand(string format, string id, string value)
    {
        var text = CustomDebug.Fill(format, id, value);
        var chat = new ChannelChatReq { channelType = 1, content = new PChatContent { text = text } };
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(EProtocol.ChannelChatReq, ProtobufTool.PSerialize(chat)));
    }

    [ForScripts]
    public static void ReEnterLoginScene() => MainUpdate.Instance.ResetAccount(true);

    [ForScripts]
    public static void ReEnterSelectRole() => MainUpdate.Instance.ResetRole(true);

    [ForScripts]
    public static void ReStartGame()
    {
        MainUpdate.Instance.ReStartGame();
        MainUpdate.Instance.Destroy();
    }

    [ForScripts]
    public static void ShowLoadingScreen() => LoadingScreenManager.Instance.ShowLoadingScreen(true, LoadingView.ViewType.Normal);

    [ForScripts]
    public static void HideLoadingScreen() => LoadingScreenManager.Instance.HideLoadingScreen();

    [ForScripts]
    public static bool IsShowLoading() => MainUpdate.Instance.IsShowLoading();

    /// <summary>Ends with a new start of the program.</summary>
    [ForScripts]
    public static void RepairRes()
    {
        MainUpdate.Instance.ShowReconnectTipView(GameTips.ClearRes);
        MainUpdate.Instance.RepairRes();
    }

    [ForScripts]
    public static float GetOpResDownCount() => LoadResPolicy.GetOpResDownCount();

    [ForScripts]
    public static float GetOpResMaxCount() => LoadResPolicy.GetOpResMaxCount();

    [ForScripts]
    public static void SetOpResDownState(bool isDown) => OpResLoadManager.Instance.SetOpResDownState(isDown);

    [ForScripts]
    public static void OpenLBDownLoad() { }

    [ForScripts]
    public static void CloseLBDownLoad() { }

    /// <param name="lbVersionCode">Plays no part in this build.</param>
    [ForScripts]
    public static bool IsShowVersionUpdate(int versionCode, int lbVersionCode) => Config.pkgVersionCode < versionCode;

    [ForScripts]
    public static string GetPlatForm() => Config.PlatForm;

    [ForScripts]
    public static int GetPkgVersionCode() => Config.pkgVersionCode;

    [ForScripts]
    public static string GetVersion() => $"{Config.version}({Config.pkgVersionCode})";

    [ForScripts]
    public static string GetAllVersion() => $"{Config.version}({Config.pkgVersionCode}.{Config.lbVersionCode})";

    [ForScripts]
    public static string GetVornPHPPort() => PathManager.VornPHPPort;

    [ForScripts]
    public static string GetReportPHPPort() => PathManager.ReportToPHPPath;

    [ForScripts]
    public static string GetPayPHPPort() => PathManager.PayPHPPort;

    [ForScripts]
    public static int GetUsingLanguage() => (int)LanguageManager.UsingLanguage;

    [ForScripts]
    public static bool IsMultiLanguagePackage() => false;

    /// <summary>The server's time in milliseconds.</summary>
    [ForScripts]
    public static long GetCurrentTimeStamp() => TimeManager.Instance.NowTime;

    /// <param name="timeStamp">Seconds.</param>
    [ForScripts]
    public static string TimeStamp2LocalDateTime(long timeStamp, string format) =>
        Help.TimeStamp2LocalDateTime(timeStamp).ToString(format, CultureInfo.InvariantCulture);

    [ForScripts]
    public static string ConvertStr(long number) => number.ToString(CultureInfo.InvariantCulture);

    [ForScripts]
    public static string GetDeviceIDInfo() => Consult.GetDeviceIDInfo();

    [ForScripts]
    public static string GetDeviceModelInfo() => Consult.GetDeviceModelInfo();

    [ForScripts]
    public static bool IsNetworkWifi() => NetworkStateManager.Instance.IsNetworkWifi();

    /// <summary>Pixels that a cut-out of the screen takes from the side.</summary>
    [ForScripts]
    public static float GetScreenOffset() => Config.hasBanner ? Config.offsetPercent * App.Current.Screen.Width : 0;

    /// <summary>Shows the page on which players praise the game.</summary>
    [ForScripts]
    public static void OpenPraiseUrl(string url) => NativeInterfaceHelp.OpenUrl(url);

    [ForScripts]
    public static void ShowCommunity() => NativeInterfaceHelp.CallNative("showCommunity", "");

    [ForScripts]
    public static void ShowForumPage(string url) { }

    /// <summary>Hands a picture that the host has named over as a small JPEG.</summary>
    [ForScripts]
    public static void GetPhonePhoto(string imgPath, int sign, BaseDelegate<int, ByteArray>? callBack) =>
        AndroidPhoto.Instance.GetPhoto(imgPath, sign, callBack);

    [ForScripts]
    public static void OpenPhoneGallery() => AndroidPhoto.Instance.OpenGallery();

    [ForScripts]
    public static void OpenPhoneCamera() => AndroidPhoto.Instance.OpenCamera();

    static void ShowConnectFailed()
    {
        var confirm = TextTable.GetTextByID(310032);
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
        {
            buttonCount = 1,
            title = TextTable.GetTextByID(8796),
            content = TextTable.GetTextByID(310031),
            okBtnText = confirm,
            cancelBtnText = confirm,
        });
    }
}
