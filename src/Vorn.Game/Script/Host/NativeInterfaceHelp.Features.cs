using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

// Host features. Most exist only on some publishers' platforms; on the others the host is not called.
public sealed partial class NativeInterfaceHelp
{
    [ForScripts]
    public static bool CheckRecordPermission() => true;

    [ForScripts]
    public static float GetScreenBrightness() => Android_InvokeOnMainActivity<float>("GetScreenBrightnessN");

    [ForScripts]
    public static void SetScreenBrightness(float brightness) => Android_CallOnMainActivity("SetScreenBrightnessN", brightness);

    /// <summary>Opens a page in the browser. Only http and https: other schemes could launch programs on a desktop.</summary>
    [ForScripts]
    public static void OpenUrl(string url)
    {
        if (!App.Current.Device.OpenUrl(url)) CustomDebug.LogError($"This URL can't be opened: '{url}'");
    }

    [ForScripts]
    public static void JumpToAppStorePage() { }

    public static void openApplicationMarket(string url)
    {
        if (IsSupportSDK) Android_CallOnMainActivity("openApplicationMarket", url);
    }

    // Files and updates.

    public static bool IsNeedLoadObbFile() => Android_InvokeOnMainActivity<bool>("IsNeedLoadObbFile");

    public static void OnLoadObbFile()
    {
        if (IsSupportSDK) Android_CallOnMainActivity("onLoadObbFile", PathManager.PersistentDataPath);
    }

    /// <summary>Starts the host's play-while-downloading service, if this package version supports it.</summary>
    public static void OpenLBDownload()
    {
        if (!IsSupportSDK) return;
        CustomDebug.Log($"调用边玩边下接口，Version：{Config.pkgVersionCode}");
        var minVersionCode = CheckRunPlatform("IOS") ? 42 : 40;
        if (Config.pkgVersionCode >= minVersionCode) CallNative("openDownload", "");
    }

    public static void CheckUpdateStart() => CallIfPublisher("CheckUpdateStart");

    public static void CheckUpdateFinish() => CallIfPublisher("CheckUpdateFinish");

    public static void UnzipResStart() => CallIfPublisher("UnzipResStart");

    public static void UnzipResFinish() => CallIfPublisher("UnzipResFinish");

    /// <summary>Reports a resource load error to the host.</summary>
    public static void GameResLoading(string error)
    {
        if (IsSupportSDK && IsBrimselPlatform) Android_CallOnMainActivity("GameResLoadingError", error);
    }

    // Signing in.

    [ForScripts]
    public static void ClickEnterGameButton() => CallIfPublisher("ClickEnterGameButton");

    [ForScripts]
    public static void GameServerSelect(string arg)
    {
        if (isVornSDKPlatform || IsBrimselPlatform) Android_CallOnMainActivity("GameServerSelect", arg);
    }

    // Services of the home edition.

    [ForScripts]
    public static void OpenRedPack() => CallIfHome("OpenRedPack");

    [ForScripts]
    public static void OpenIdCheck() => CallIfHome("OpenIdCheck");

    [ForScripts]
    public static void GetCertificationInfo() => CallIfHome("GetCertificationInfo");

    [ForScripts]
    public static string DcSdkConfig() => QueryIfHome("GetDcSdkConfig");

    [ForScripts]
    public static string GetLoadingVersion1() => QueryIfHome("SetLoadingVersion1");

    [ForScripts]
    public static string GetLoadingVersion2() => QueryIfHome("SetLoadingVersion2");

    // Services of the regional editions.

    [ForScripts]
    public static void OpenUI(string UIViewName, int openType, string closeEventName)
    {
        if (IsBrimselPlatform) Android_CallOnMainActivity("OpenUI", UIViewName, openType, closeEventName);
    }

    [ForScripts]
    public static void CloseUI(string UIViewName)
    {
        if (IsBrimselPlatform) Android_CallOnMainActivity("CloseUI", UIViewName);
    }

    /// <summary>Requests a translation; the result arrives as a host event.</summary>
    [ForScripts]
    public static void GetTranslateStr(string? str, string? targetLanguage)
    {
        if (string.IsNullOrEmpty(str) || string.IsNullOrEmpty(targetLanguage) || GetPlatform() != TranslatingPlatform) return;
        var request = $"{{text:'{Escape(str)}',oldLang:'',newLang:'{Escape(targetLanguage)}'}}";
        Android_CallOnMainActivity("TranslationLanguage", request);
    }

    /// <summary>The text is player input, and an unescaped quote would end the string literal.</summary>
    static string Escape(string text) => text.Replace("\\", "\\\\").Replace("'", "\\'");

    static void CallIfPublisher(string method)
    {
        if (isVornSDKPlatform) Android_CallOnMainActivity(method);
    }

    static void CallIfHome(string method)
    {
        if (IsHomePlatform) Android_CallOnMainActivity(method);
    }

    static string QueryIfHome(string method) => IsHomePlatform ? QueryHost(method) : "";
}
