using Vorn.Engine;
using Xunit.MicrosoftTestingPlatform;

namespace Vorn.Update.Tests;

static class Program
{
    /// <summary>"update SERVER-URL PACKAGE FOLDER" updates the game in that folder instead of running tests.</summary>
    public const string Update = "update";

    static async Task<int> Main(string[] args)
    {
        // A running game blocks a pool thread, and the server and the HTTP client need others at once.
        ThreadPool.SetMinThreads(32, 1);
        if (args is not [Update, var server, var package, var folder])
        {
            return await TestPlatformTestFramework.RunAsync(
                args, global::Update.Tests.SelfRegisteredExtensions.AddSelfRegisteredExtensions);
        }
        using var player = new GameRun(server, package, new DiskFiles(folder), Web.CreateNetworkHandler);
        Console.WriteLine("ready");
        return player.Update() && !player.Errors.Any() ? 0 : 1;
    }
}
