using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

static class TestHost
{
    /// <summary>A host that answers what the game asks it while it starts.</summary>
    public static FakeShell Create() => new()
    {
        Answers =
        {
            ["getPlatformId"] = "9187", ["getChannelId"] = "101", ["getPackageName"] = "com.test", ["getUsingAPIAddress"] = "",
            ["getVersionCode"] = 57, ["GetScreenAdapationInfo"] = null, ["GetApplicationData"] = "7", ["GetMemory"] = null,
            ["openDownload"] = null, ["openApplicationMarket"] = null, ["RestartApplication"] = null,
        },
    };
}
