using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

static class TestHost
{
    /// <summary>A fake host with results for the calls that the game makes during start-up.</summary>
    public static FakeShell Create() => new()
    {
        Results =
        {
            ["getPlatformId"] = "9187", ["getChannelId"] = "101", ["getPackageName"] = "com.test", ["getUsingAPIAddress"] = "",
            ["getVersionCode"] = 57, ["GetScreenAdapationInfo"] = null, ["GetApplicationData"] = "7", ["GetMemory"] = null,
            ["openDownload"] = null, ["openApplicationMarket"] = null, ["RestartApplication"] = null,
        },
    };
}
