/*
 * Gives Lua scripts static entry points for the server connection, the return to the login and
 * role screens, build and version data, time, and the device. This part of the class has no state
 * of its own: values set here go to NetworkManager, UserDataManager, OpResLoadManager or the
 * clipboard, and getters read them from such owners on each call. Connect does more than forward,
 * since its result arrives later in a lambda that reports a failure through ShowConnectFailed
 * before it calls the script's callback. SendGMCommand likewise builds its text here and then
 * sends it through NetworkManager.
 */
using System.Globalization;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Connection, application and device.
public static partial class StaticModuleFunc
{
    /// <summary>
    /// Row ids in TextTable, not texts: ShowConnectFailed looks them up for the box's title, its
    /// content and its button captions, in that order.
    /// </summary>
    const int NoticeText = 8796, ConnectFailedText = 310031, ConfirmText = 310032;

    /// <summary>The clipboard.</summary>
    [ForScripts]
    public static string SystemCopyData
    {
        get => App.Current.Input.Clipboard;
        // Null becomes an empty string, so a script can clear the clipboard by assigning nothing.
        set => App.Current.Input.Clipboard = value ?? "";
    }

    /// <param name="callback">Called once with the result. On failure a message box has already been shown.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void Connect(string host, int port, bool isIp, BaseDelegate<bool>? callback) =>
        NetworkManager.Instance.Connect(host, port, isIp, connected =>
        {
            // The notice is requested before the callback runs, so anything that the callback
            // opens comes after it. A null callback skips only the next line; a failure is still
            // shown.
            if (!connected) ShowConnectFailed();
            callback?.Invoke(connected);
        });

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsConnect() => NetworkManager.Instance.IsConnect;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void DisConnect() => NetworkManager.Instance.Disconnect();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetNeedReconnectState(bool isNeed) => NetworkManager.Instance.SetNeedReconnectState(isNeed);

    /// <summary>
    /// Only stores the value; nothing is sent to the server from here.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetSession(string session) => UserDataManager.Instance.Session = session;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static PlayerActorInfo GetUserData() => UserDataManager.Instance.playerActorInfo;

    public static void SetCurrentBabyId(int id) => UserDataManager.Instance.BabyId = id;

    public static void SetCurrentSex(int sex) => UserDataManager.Instance.Sex = sex;

    /// <summary>Sends a GM (tester) command to the server as a chat message.</summary>
    /// <param name="format">{0} and {1} stand for the id and the value.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SendGMCommand(string format, string id, string value)
    {
        // Plain replacement: the widths that string.Format accepts could make gigabytes of a few characters.
        var text = string.Join(id, format.Split("{0}").Select(part => part.Replace("{1}", value, StringComparison.Ordinal)));
        // With the format "add {0} {1}", id "5" and value "10", the split gives "add " and " {1}",
        // the second part becomes " 10", and joining with the id gives "add 5 10". The id goes in
        // last, so a "{1}" inside it stays as typed, and so does a "{0}" inside the value.
        var chat = new ChannelChatReq { channelType = 1, content = new PChatContent { text = text } };
        NetworkManager.Instance.Send(EProtocol.ChannelChatReq, chat);
    }

    /// <summary>
    /// The two ways back differ in what MainUpdate is asked to reset: the account here, the role in
    /// ReEnterSelectRole.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ReEnterLoginScene() => MainUpdate.Instance.ResetAccount(true);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ReEnterSelectRole() => MainUpdate.Instance.ResetRole(true);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ReStartGame()
    {
        // The restart is requested first because the next line destroys the object that carries it
        // out.
        MainUpdate.Instance.ReStartGame();
        MainUpdate.Instance.Destroy();
    }

    /// <summary>
    /// Scripts cannot choose the kind of screen: the view type is fixed to Normal.
    /// HideLoadingScreen goes to the same manager.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ShowLoadingScreen() => LoadingScreenManager.Instance.ShowLoadingScreen(true, LoadingView.ViewType.Normal);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void HideLoadingScreen() => LoadingScreenManager.Instance.HideLoadingScreen();

    /// <summary>
    /// Asks MainUpdate, not the LoadingScreenManager that the two methods above use, so the answer
    /// follows what MainUpdate regards as loading.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsShowLoading() => MainUpdate.Instance.IsShowLoading();

    /// <summary>Finishes by restarting the application.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void RepairRes()
    {
        // The tip has to be up before the repair begins, because the repair ends in a restart and
        // leaves no later moment to show it.
        MainUpdate.Instance.ShowReconnectTipView(GameTips.ClearRes);
        MainUpdate.Instance.RepairRes();
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static float GetOpResDownCount() => LoadResPolicy.GetOpResDownCount();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static float GetOpResMaxCount() => LoadResPolicy.GetOpResMaxCount();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetOpResDownState(bool isDown) => OpResLoadManager.Instance.SetOpResDownState(isDown);

    /// <summary>
    /// Has no effect, and neither does CloseLBDownLoad, but scripts can call both without an error.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void OpenLBDownLoad() { }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void CloseLBDownLoad() { }

    /// <param name="lbVersionCode">Unused in this build.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsShowVersionUpdate(int versionCode, int lbVersionCode) => Config.pkgVersionCode < versionCode;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetPlatForm() => Config.PlatForm;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int GetPkgVersionCode() => Config.pkgVersionCode;

    /// <summary>
    /// Version "1.2.0" with package code 35 gives "1.2.0(35)".
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetVersion() => $"{Config.version}({Config.pkgVersionCode})";

    /// <summary>
    /// Adds the second code after a dot: "1.2.0" with the codes 35 and 7 gives "1.2.0(35.7)".
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetAllVersion() => $"{Config.version}({Config.pkgVersionCode}.{Config.lbVersionCode})";

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetVornPHPPort() => PathManager.VornPHPPort;

    /// <summary>
    /// Reads ReportToPHPPath, whereas the getters before and after it have the same name as their
    /// PathManager property; a search for the script-side name will not find the source.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetReportPHPPort() => PathManager.ReportToPHPPath;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetPayPHPPort() => PathManager.PayPHPPort;

    /// <summary>
    /// Scripts receive the enum's number, so renumbering or reordering its members changes what
    /// they compare against.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int GetUsingLanguage() => (int)LanguageManager.UsingLanguage;

    /// <summary>
    /// A constant answer, so scripts always take their single-language branch.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsMultiLanguagePackage() => false;

    /// <summary>The server's time in milliseconds.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static long GetCurrentTimeStamp() => TimeManager.Instance.NowTime;

    /// <param name="timeStamp">Seconds.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string TimeStamp2LocalDateTime(long timeStamp, string format) =>
        Help.TimeStamp2LocalDateTime(timeStamp).ToString(format, CultureInfo.InvariantCulture);

    /// <summary>
    /// The invariant culture keeps the text the same on every device: -1500 gives "-1500", without
    /// group separators.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string ConvertStr(long number) => number.ToString(CultureInfo.InvariantCulture);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetDeviceIDInfo() => Consult.GetDeviceIDInfo();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetDeviceModelInfo() => Consult.GetDeviceModelInfo();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsNetworkWifi() => NetworkStateManager.Instance.IsNetworkWifi();

    /// <summary>The width in pixels of the screen edge covered by the notch.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static float GetScreenOffset() => Config.hasBanner ? Config.offsetPercent * App.Current.Screen.Width : 0;

    /// <summary>Opens the page for rating the game.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void OpenPraiseUrl(string url) => NativeInterfaceHelp.OpenUrl(url);

    /// <summary>
    /// The handler is picked by this string, which the compiler cannot check; it has to match the
    /// name that the native side knows. There is no argument to pass, hence the empty string.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ShowCommunity() => NativeInterfaceHelp.CallNative("showCommunity", "");

    /// <summary>
    /// Ignores the address and does nothing.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ShowForumPage(string url) { }

    /// <summary>Loads the photo at a path supplied by the host and passes it on as a small JPEG.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void GetPhonePhoto(string imgPath, int sign, BaseDelegate<int, ByteArray>? callBack) =>
        AndroidPhoto.Instance.GetPhoto(imgPath, sign, callBack);

    /// <summary>
    /// Takes no callback, so the chosen picture does not come back through this call; it is fetched
    /// separately with GetPhonePhoto, by path. The same holds for OpenPhoneCamera.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void OpenPhoneGallery() => AndroidPhoto.Instance.OpenGallery();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void OpenPhoneCamera() => AndroidPhoto.Instance.OpenCamera();

    /// <summary>
    /// Reads the texts at the moment of the failure, so they come from the text table as it is
    /// then.
    /// </summary>
    static void ShowConnectFailed()
    {
        // One button is requested but both captions are filled, so the wording is the same
        // whichever of the two the box displays.
        var confirm = TextTable.GetTextByID(ConfirmText);
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
        {
            buttonCount = 1,
            title = TextTable.GetTextByID(NoticeText),
            content = TextTable.GetTextByID(ConnectFailedText),
            okBtnText = confirm,
            cancelBtnText = confirm,
        });
    }
}
