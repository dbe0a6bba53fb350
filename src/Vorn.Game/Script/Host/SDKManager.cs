/*
 * Joins the package name and the account's user id into one key: "com.a" and "7" give "com.a7".
 * Until SetPlatformInfo is called, a default id is used.
 */
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The player's identity in the platform's account SDK.</summary>
[ForScripts]
public sealed class SDKManager
{
    public static SDKManager Instance => Shared.Of<SDKManager>();

    public string PlatformName => NativeInterfaceHelp.GetPackageName();

    public string PlatformUid { get; private set; } = "default_platform_uid";

    public void SetPlatformInfo(string uid) => PlatformUid = uid;

    public string GetPlatformUniqueSign() => PlatformName + PlatformUid;
}
