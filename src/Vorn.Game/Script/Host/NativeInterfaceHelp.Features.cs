using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

// What the host does for the game. Most of it exists on some publishers' platforms only; elsewhere the host isn't called.
public sealed partial class NativeInterfaceHelp
{
    [ForScripts]
    public static bool CheckRecordPermission() => true;

    [ForScripts]
    public static float GetScreenBrightness() => Android_InvokeOnMainActivity<float>("GetScreenBrightnessN");

    [ForScripts]
    public static void SetScreenBrightness(float brightness) => Android_CallOnMainActivity("SetScreenBrightnessN", brightness);

    /// <summary>Shows a page in the browser. By addresses other than http and https a desktop would start programs.</summary>
    [ForScripts]
    public static void OpenUrl(string url)
    {
        if (!App.Current.Device.OpenAddress(url)) CustomDebug.LogError($"This address can't be shown: '{url}'");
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

    /// <summary>Lets the host load on while the game is played, where its service can do that.</summary>
    public static void OpenLBDownload()
    {
        if (!IsSupportSDK) return;
        CustomDebug.Log($"调用边玩边下接口，Version：{Config.pkgVersionCode}");
        var oldest = CheckRunPlatform("IOS") ? 42 : 40;
        if (Config.pkgVersionCode >= oldest) CallNative("openDownload", "");
    }

    public static void CheckUpdateStart() => TellPublisher("CheckUpdateStart");

    public static void CheckUpdateFinish() => TellPublisher("CheckUpdateFinish");

    public static void UnzipResStart() => TellPublisher("UnzipResStart");

    public static void UnzipResFinish() => TellPublisher("UnzipResFinish");

    /// <summary>A file couldn't be loaded.</summary>
    public static void GameResLoading(string error)
    {
        if (IsSupportSDK && IsBrimselPlatform) Android_CallOnMainActivity("GameResLoadingError", error);
    }

    // Signing in.

    [ForScripts]
    public static void ClickEnterGameButton() => TellPublisher("ClickEnterGameButton");

    [ForScripts]
    public static void GameServerSelect(string arg)
    {
        if (isVornSDKPlatform || IsBrimselPlatform) Android_CallOnMainActivity("GameServerSelect", arg);
    }

    // Services at home.

    [ForScripts]
    public static void OpenRedPack() => TellHome("OpenRedPack");

    [ForScripts]
    public static void OpenIdCheck() => TellHome("OpenIdCheck");

    [ForScripts]
    public static void GetCertificationInfo() => TellHome("GetCertificationInfo");

    [ForScripts]
    public static string DcSdkConfig() => AskHome("GetDcSdkConfig");

    [ForScripts]
    public static string GetLoadingVersion1() => AskHome("SetLoadingVersion1");

    [ForScripts]
    public static string GetLoadingVersion2() => AskHome("SetLoadingVersion2");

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

    /// <summary>Asks for a translation, which comes as an event.</summary>
    [ForScripts]
    public static void GetTranslateStr(string? str, string? targetLanguage)
    {
        if (string.IsNullOrEmpty(str) || string.IsNullOrEmpty(targetLanguage) || GetPlatform() != TranslatingPlatform) return;
        var request = $"{{text:'{Escape(str)}',oldLang:'',newLang:'{Escape(targetLanguage)}'}}";
        Android_CallOnMainActivity("TranslationLanguage", request);
    }

    /// <summary>Players write these texts, and a quote in one would end it.</summary>
    static string Escape(string text) => text.Replace("\\", "\\\\").Replace("'", "\\'");

    static void TellPublisher(string method)
    {
        if (isVornSDKPlatform) Android_CallOnMainActivity(method);
    }

    static void TellHome(string method)
    {
        if (IsHomePlatform) Android_CallOnMainActivity(method);
    }

    static string AskHome(string method) => IsHomePlatform ? Ask(method) : "";
}
