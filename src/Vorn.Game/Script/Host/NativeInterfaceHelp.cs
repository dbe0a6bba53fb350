using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The game's line to the host that runs it, a phone's own part of the game or what stands in for it: the calls themselves,
/// and what the host tells of this installation.
/// </summary>
public sealed partial class NativeInterfaceHelp
{
    /// <summary>The publisher's own edition at home; some services exist only there.</summary>
    const string HomePlatform = "4682";

    const string PublisherPlatform = "9187";

    /// <summary>The regional edition whose host can translate.</summary>
    const string TranslatingPlatform = "42";

    /// <summary>The system for which this program is built, as the scripts know it.</summary>
    const string RunPlatform = "Android";

    [ForScripts]
    public NativeInterfaceHelp() { }

    /// <summary>There is a host that can be asked.</summary>
    [ForScripts]
    public static bool IsSupportSDK => true;

    /// <summary>A store looks at this version before it is sold.</summary>
    [ForScripts]
    public static bool IsReview => false;

    [ForScripts]
    public static bool IsSDKInitSuccess => true;

    public static bool isVornSDKPlatform => GetPlatform() is PublisherPlatform or HomePlatform;

    [ForScripts]
    public static bool IsBrimselPlatform => GetPlatform() is TranslatingPlatform or "46" or "48" or "49" or "52";

    /// <summary>The host of the web back end, once the shell has named one.</summary>
    public static string? ApiAddress
    {
        get => Names.ApiAddress;
        set => Names.ApiAddress = value;
    }

    /// <summary>As the account service told it.</summary>
    public static string? ChannelId
    {
        get => Names.ChannelId;
        set => Names.ChannelId = value;
    }

    /// <summary>Goes before every other channel unless it is empty.</summary>
    public static string ManualSetChannelId
    {
        get => Names.ManualSetChannelId;
        set => Names.ManualSetChannelId = value;
    }

    static HostNames Names => Shared.Of<HostNames>();

    static bool IsHomePlatform => GetPlatform() == HomePlatform;

    public static void Android_CallOnMainActivity(string method, params object?[] args) => App.Current.Shell.Call(method, args);

    /// <typeparam name="T">string, int, float or bool. A call that fails is logged and gives its default.</typeparam>
    public static T? Android_InvokeOnMainActivity<T>(string method, params object?[] args) =>
        App.Current.Shell.Call<T>(method, args);

    [ForScripts]
    public static void CallNative(string method, string arg) => Android_CallOnMainActivity(method, arg);

    [ForScripts]
    public static string CallNativeFunc(string funcName, string arg) => IsSupportSDK ? Ask(funcName, arg) : "";

    [ForScripts]
    public static string CallNativeExtendFunc(string arg) => CallNativeFunc("ExtendFunc", arg);

    [ForScripts]
    public static bool CheckRunPlatform(string name) => name == RunPlatform;

    [ForScripts]
    public static string GetPlatform() => IsSupportSDK ? Ask("getPlatformId") : PublisherPlatform;

    [ForScripts]
    public static string GetPackageName() => IsSupportSDK ? Ask("getPackageName") : "com.kelmar.quedo";

    [ForScripts]
    public static string GetGamePkg() => IsSupportSDK ? Ask("getGamePkg") : "pilvo";

    /// <summary>Through which partner this player came.</summary>
    [ForScripts]
    public static string GetChannel()
    {
        if (!string.IsNullOrEmpty(ManualSetChannelId)) return ManualSetChannelId;
        if (!string.IsNullOrEmpty(ChannelId)) return ChannelId;
        return IsSupportSDK ? Ask("getChannelId") : "250";
    }

    /// <param name="channel">Empty leaves the choice to the others again.</param>
    [ForScripts]
    public static void SetChannel(string channel) => ManualSetChannelId = channel;

    public static string GetUsingAPIAddress()
    {
        // An empty answer isn't kept, since the host may know later.
        if (string.IsNullOrEmpty(ApiAddress) && IsSupportSDK) ApiAddress = Ask("getUsingAPIAddress");
        return string.IsNullOrEmpty(ApiAddress) ? Deployment.Current.ApiHost : ApiAddress;
    }

    public static string GetVersionCode() => $"{Android_InvokeOnMainActivity<int>("getVersionCode")}.0.0";

    public static string GetVersionName() => IsSupportSDK ? Ask("getVersionName") : "";

    [ForScripts]
    public static string GetPkgConfigString(string configName) => Ask("GetPkgConfigString", configName);

    /// <summary>The version of the host's own download service.</summary>
    public static string GetLBVersionCode() =>
        IsSupportSDK ? CallNativeFunc("GetApplicationData", "PLAY_WHILE_DOWNLOADING_VERCODE") : "0";

    /// <summary>None on the publisher's own platforms, whose hosts give no figures.</summary>
    public static MemoryData? GetMemory()
    {
        if (isVornSDKPlatform) return null;
        var figures = Ask("GetMemory");
        return figures == "" ? null : Records.Read<MemoryData>(figures);
    }

    static string Ask(string method, params object?[] args) => Android_InvokeOnMainActivity<string>(method, args) ?? "";

    sealed class HostNames
    {
        public string? ApiAddress, ChannelId;
        public string ManualSetChannelId = "";
    }
}
