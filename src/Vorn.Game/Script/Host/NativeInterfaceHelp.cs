using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The bridge to the host: the native side of the app on a phone, or its substitute elsewhere. This file has the call
/// helpers and the queries about this installation.
/// </summary>
public sealed partial class NativeInterfaceHelp
{
    /// <summary>The platform id of the publisher's domestic edition; some services exist only there.</summary>
    const string HomePlatform = "4682";

    const string PublisherPlatform = "9187";

    /// <summary>The regional edition whose host can translate.</summary>
    const string TranslatingPlatform = "42";

    /// <summary>The target OS name that the scripts see.</summary>
    const string RunPlatform = "Android";

    [ForScripts]
    public NativeInterfaceHelp() { }

    /// <summary>Whether a host is available.</summary>
    [ForScripts]
    public static bool IsSupportSDK => true;

    /// <summary>Whether this build is under app store review.</summary>
    [ForScripts]
    public static bool IsReview => false;

    [ForScripts]
    public static bool IsSDKInitSuccess => true;

    public static bool isVornSDKPlatform => GetPlatform() is PublisherPlatform or HomePlatform;

    [ForScripts]
    public static bool IsBrimselPlatform => GetPlatform() is TranslatingPlatform or "46" or "48" or "49" or "52";

    /// <summary>The web back end's host name, once the native host has supplied it.</summary>
    public static string? ApiAddress
    {
        get => State.ApiAddress;
        set => State.ApiAddress = value;
    }

    /// <summary>The channel id reported by the account SDK.</summary>
    public static string? ChannelId
    {
        get => State.ChannelId;
        set => State.ChannelId = value;
    }

    /// <summary>Overrides every other channel id unless empty.</summary>
    public static string ManualSetChannelId
    {
        get => State.ManualSetChannelId;
        set => State.ManualSetChannelId = value;
    }

    static HostState State => Shared.Of<HostState>();

    static bool IsHomePlatform => GetPlatform() == HomePlatform;

    public static void Android_CallOnMainActivity(string method, params object?[] args) => App.Current.Shell.Call(method, args);

    /// <typeparam name="T">string, int, float or bool. A failed call is logged and returns the default value.</typeparam>
    public static T? Android_InvokeOnMainActivity<T>(string method, params object?[] args) =>
        App.Current.Shell.Call<T>(method, args);

    [ForScripts]
    public static void CallNative(string method, string arg) => Android_CallOnMainActivity(method, arg);

    [ForScripts]
    public static string CallNativeFunc(string funcName, string arg) => IsSupportSDK ? QueryHost(funcName, arg) : "";

    [ForScripts]
    public static string CallNativeExtendFunc(string arg) => CallNativeFunc("ExtendFunc", arg);

    [ForScripts]
    public static bool CheckRunPlatform(string name) => name == RunPlatform;

    [ForScripts]
    public static string GetPlatform() => IsSupportSDK ? QueryHost("getPlatformId") : PublisherPlatform;

    [ForScripts]
    public static string GetPackageName() => IsSupportSDK ? QueryHost("getPackageName") : "com.kelmar.quedo";

    [ForScripts]
    public static string GetGamePkg() => IsSupportSDK ? QueryHost("getGamePkg") : "pilvo";

    /// <summary>The id of the distribution partner that this player came from.</summary>
    [ForScripts]
    public static string GetChannel()
    {
        if (!string.IsNullOrEmpty(ManualSetChannelId)) return ManualSetChannelId;
        if (!string.IsNullOrEmpty(ChannelId)) return ChannelId;
        return IsSupportSDK ? QueryHost("getChannelId") : "250";
    }

    /// <param name="channel">Empty removes the override.</param>
    [ForScripts]
    public static void SetChannel(string channel) => ManualSetChannelId = channel;

    public static string GetUsingAPIAddress()
    {
        // An empty result is queried again next time: the host may know the address later.
        if (string.IsNullOrEmpty(ApiAddress) && IsSupportSDK) ApiAddress = QueryHost("getUsingAPIAddress");
        return string.IsNullOrEmpty(ApiAddress) ? Deployment.Current.ApiHost : ApiAddress;
    }

    public static string GetVersionCode() => $"{Android_InvokeOnMainActivity<int>("getVersionCode")}.0.0";

    public static string GetVersionName() => IsSupportSDK ? QueryHost("getVersionName") : "";

    [ForScripts]
    public static string GetPkgConfigString(string configName) => QueryHost("GetPkgConfigString", configName);

    /// <summary>The version of the host's own download service.</summary>
    public static string GetLBVersionCode() =>
        IsSupportSDK ? CallNativeFunc("GetApplicationData", "PLAY_WHILE_DOWNLOADING_VERCODE") : "0";

    /// <summary>Returns null on the publisher's own platforms, whose hosts do not report memory usage.</summary>
    public static MemoryData? GetMemory()
    {
        if (isVornSDKPlatform) return null;
        var json = QueryHost("GetMemory");
        return json == "" ? null : Records.Read<MemoryData>(json);
    }

    static string QueryHost(string method, params object?[] args) => Android_InvokeOnMainActivity<string>(method, args) ?? "";

    sealed class HostState
    {
        public string? ApiAddress, ChannelId;
        public string ManualSetChannelId = "";
    }
}
