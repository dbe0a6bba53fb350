/*
 * Checks how CodeDllLoadHelp handles a patch of the program code during an update. CheckDllUpdate
 * tells it whether a listed file is the code patch and whether it is new; CheckDllDirty then runs
 * its callback at once, or after LoadAssemblyCodeFinish if new code is awaited.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class ProgramCodeTests : IDisposable
{
    readonly ContentStage content = new();

    static CodeDllLoadHelp Code => CodeDllLoadHelp.Instance;

    public void Dispose() => content.Dispose();

    [Fact]
    public void Version_without_a_code_patch_deletes_the_stored_patch()
    {
        content.Downloads.Put("res/Assembly-Code.dll", [1]);
        Code.Init();
        // A file with another name doesn't concern the code, so the stored patch stays.
        Code.CheckDllUpdate("lua/other.txt", isUpdate: false);
        Assert.True(IsDone());
        Assert.True(content.Downloads.Exists("res/Assembly-Code.dll"));
        Code.CheckDllUpdate("lua/Assembly-Code.txt", isUpdate: false);
        Assert.True(IsDone());
        Assert.Equal((false, App.RestartCode), (content.Downloads.Exists("res/Assembly-Code.dll"), content.Stage.App.ExitCode));
    }

    [Fact]
    public void New_code_is_awaited_and_stored_only_if_signed_by_the_publisher()
    {
        Code.CheckDllUpdate("lua/Assembly-Code.txt", isUpdate: true);
        // This later call must not cancel the wait that the first one began.
        Code.CheckDllUpdate("lua/Assembly-Code.txt", isUpdate: false);
        var calls = 0;
        Code.CheckDllDirty(() => calls++);
        Assert.Equal(0, calls);
        Code.LoadAssemblyCodeFinish("lua/Assembly-Code", new byte[] { 1 });
        Assert.Equal((1, false), (calls, Code.CheckDllRes()));
        Assert.Empty(content.Downloads.List("res"));
        Assert.Contains("doesn't match the publisher's signed list", Assert.Single(content.Stage.Errors));
    }

    /// <summary>
    /// The callback has to run within CheckDllDirty, or done would still be false here.
    /// </summary>
    static bool IsDone()
    {
        var done = false;
        Code.CheckDllDirty(() => done = true);
        return done && Code.CheckDllRes();
    }
}
