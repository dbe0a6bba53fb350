using System.Globalization;
using HarmonyLib;
using Vorn.Engine;
using Xunit.MicrosoftTestingPlatform;

namespace Vorn.Update.Tests;

static class Program
{
    /// <summary>
    /// "update SERVER-URL PACKAGE FOLDER KILL-AT" updates the game in that folder instead of running tests, and prints the
    /// number of disk operations. See <see cref="FatalDisk"/>.
    /// </summary>
    public const string Update = "update";

    static async Task<int> Main(string[] args)
    {
        // A running game blocks a pool thread, and the server and the HTTP client need others at once.
        ThreadPool.SetMinThreads(32, 1);
        if (args is not [Update, var server, var package, var folder, var killAt])
        {
            StartPatching();
            return await TestPlatformTestFramework.RunAsync(
                args, global::Update.Tests.SelfRegisteredExtensions.AddSelfRegisteredExtensions);
        }
        var disk = new FatalDisk(new DiskFiles(folder), int.Parse(killAt, CultureInfo.InvariantCulture));
        using var game = new GameRun(server, package, disk, Web.CreateNetworkHandler);
        var isComplete = game.Update() && !game.Errors.Any();
        Console.WriteLine(disk.Operations);
        return isComplete ? 0 : 1;
    }

    /// <summary>
    /// On Linux, Harmony's first patch closes the file descriptor of a temporary file twice. The second time it can be the socket
    /// or file of a test that runs in parallel, which then hangs or fails, so make the first patch before the tests.
    /// </summary>
    static void StartPatching() =>
        new Harmony(nameof(StartPatching)).Patch(((Delegate)StartPatching).Method);
}
