using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class ResetTests : IDisposable
{
    const string Disconnected = "主动断开连接", LoginShown = "[启动-7] 登陆界面加载完毕.", TablesLoaded = "[启动-5] 配置表加载完毕.";

    readonly GameStage stage = new();

    public void Dispose() => stage.Dispose();

    public static readonly TheoryData<Action<MainUpdate>, string> Resets = new()
    {
        { main => main.ResetRole(false), "" },
        { main => main.ResetRole(true), LoginShown },
        { main => main.ResetAccount(false), Disconnected },
        { main => main.ResetAccount(true), $"{Disconnected}|{LoginShown}" },
        // Nobody is left on the bus to hear of the login view.
        { main => main.ResetGame(), Disconnected },
    };

    string MarksSince(int line) => string.Join("|", stage.Lines.Skip(line).Select(entry => entry.Text)
        .Where(text => text is Disconnected or LoginShown or TablesLoaded));

    [Theory]
    [MemberData(nameof(Resets), DisableDiscoveryEnumeration = true)]
    public void A_reset_goes_back_as_far_as_it_is_told_and_only_over_what_is_up(Action<MainUpdate> reset, string expected)
    {
        reset(MainUpdate.Instance);
        Assert.Empty(stage.Lines);
        var main = stage.BootToLogin();
        var before = stage.Lines.Count;
        reset(main);
        stage.Step();
        Assert.Equal(expected, MarksSince(before));
        Assert.True(main.IsGameInited());
        Assert.Empty(stage.Errors);
    }

    [Fact]
    public void A_later_hot_update_starts_the_scripts_anew_and_keeps_the_tables()
    {
        var main = stage.BootToLogin();
        var before = stage.Lines.Count;
        main.StartResServerUpdate();
        stage.StepUntil(() => MarksSince(before) != "");
        stage.Step(frames: 3);
        Assert.Equal($"{Disconnected}|{LoginShown}", MarksSince(before));
        Assert.False(main.IsShowLoading());
    }

    [Fact]
    public void What_was_taken_down_leaves_nothing_behind_and_can_come_up_again()
    {
        var main = stage.BootToLogin();
        main.Destroy();
        main.Destroy();
        Assert.False(main.IsGameInited());
        stage.Step();
        Assert.Null(stage.App.World.Find(MainUpdate.DontDestroyGOName));

        var before = stage.Lines.Count;
        var next = stage.Boot();
        Assert.NotSame(main, next);
        // The host reports only once in a run.
        next.SetDelayStartResServerUpdate();
        stage.StepUntil(() => next.IsLoginViewLoaded);
        Assert.Equal($"{TablesLoaded}|{LoginShown}", MarksSince(before));

        stage.Dispose();
        Assert.Single(stage.Lines, line => line.Text == "OnApplicationQuit");
        Assert.Empty(stage.Errors);
    }

    [Theory]
    [InlineData(29.5, "")]
    [InlineData(30, Disconnected)]
    public void Only_after_a_long_pause_the_connection_is_made_anew(double seconds, string expected)
    {
        var main = MainUpdate.Instance;
        stage.Step(0.5);
        stage.Window.Push(new WindowEvent(WindowEventKind.Minimised));
        stage.Step(0.5);
        Assert.True(main.bPause);
        stage.Window.Push(new WindowEvent(WindowEventKind.Restored));
        stage.Step(seconds);
        Assert.False(main.bPause);
        Assert.Equal(expected, MarksSince(0));
    }
}
