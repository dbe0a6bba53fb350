using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class ProgramCodeTests : IDisposable
{
    readonly Content content = new();

    static CodeDllLoadHelp Code => CodeDllLoadHelp.Instance;

    public void Dispose() => content.Dispose();

    [Fact]
    public void A_version_without_code_of_its_own_drops_what_is_kept()
    {
        content.Downloads.Put("res/Assembly-Code.dll", [1]);
        Code.Init();
        Code.CheckDllUpdate("lua/other.txt", isUpdate: false);
        Assert.True(IsDone());
        Assert.True(content.Downloads.Exists("res/Assembly-Code.dll"));
        Code.CheckDllUpdate("lua/Assembly-Code.txt", isUpdate: false);
        Assert.True(IsDone());
        Assert.Equal((false, App.RestartCode), (content.Downloads.Exists("res/Assembly-Code.dll"), content.Stage.App.ExitCode));
    }

    [Fact]
    public void New_code_is_waited_for_and_kept_only_if_the_publisher_signed_it()
    {
        Code.CheckDllUpdate("lua/Assembly-Code.txt", isUpdate: true);
        Code.CheckDllUpdate("lua/Assembly-Code.txt", isUpdate: false);
        var answers = 0;
        Code.CheckDllDirty(() => answers++);
        Assert.Equal(0, answers);
        Code.LoadAssemblyCodeFinish("lua/Assembly-Code", new byte[] { 1 });
        Assert.Equal((1, false), (answers, Code.CheckDllRes()));
        Assert.Empty(content.Downloads.List("res"));
        Assert.Contains("isn't what the publisher signed", Assert.Single(content.Stage.Errors));
    }

    static bool IsDone()
    {
        var done = false;
        Code.CheckDllDirty(() => done = true);
        return done && Code.CheckDllRes();
    }
}
