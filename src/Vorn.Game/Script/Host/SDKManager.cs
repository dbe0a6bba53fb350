using Vorn.Script;

namespace Vorn.Core;

/// <summary>Who the player is to the account service of his phone's platform.</summary>
[ForScripts]
public sealed class SDKManager
{
    public static SDKManager Instance => Shared.Of<SDKManager>();

    public string PlatformName => NativeInterfaceHelp.GetPackageName();

    public string PlatformUid { get; private set; } = "default_platform_uid";

    public void SetPlatformInfo(string uid) => PlatformUid = uid;

    public string GetPlatformUniqueSign() => PlatformName + PlatformUid;
}
