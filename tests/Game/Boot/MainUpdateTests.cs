using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Game.Tests;

public sealed class MainUpdateTests : IDisposable
{
    readonly GameStage stage = new();
    readonly MemoryPacer pacer = new();

    public void Dispose() => stage.Dispose();

    sealed class Bystander : Component
    {
        public Action Update = () => { };

        protected override void OnUpdate() => Update();
    }

    [Fact]
    public void Managers_come_before_all_components_and_one_that_fails_halts_none_behind_it()
    {
        var calls = new List<string>();
        var older = stage.App.World.Create("older").Add<Bystander>();
        stage.BootToLogin();
        older.Update = () => calls.Add("component");
        // The watch over the connection fails in every frame; the one over the frame rate comes after it.
        NotificationManager.Instance.AddCommand(NoticeCommand.BEFORE_TRY_RECONNECT, name =>
        {
            calls.Add("manager");
            throw new InvalidOperationException(name);
        });
        NetworkStateManager.Instance.StartCheckIsNetWorkOffline();
        var rate = FPSManager.Instance.CurFPS;
        stage.Step(0.1, frames: 2);
        Assert.Equal(["manager", "component", "manager", "component"], calls);
        Assert.True(FPSManager.Instance.CurFPS < rate);
        Assert.Equal(2, stage.Errors.Count());
    }

    [Fact]
    public void Optional_downloads_begin_in_the_frame_after_their_list_is_known()
    {
        var main = MainUpdate.Instance;
        stage.Step(frames: 2);
        Assert.False(Config.bOpDown);
        Config.bOpAnalyse = true;
        stage.Step();
        Assert.True(Config.bOpDown);
        Assert.False(main.IsGameInited());
    }

    [Fact]
    public void The_debug_overlay_comes_when_the_server_allows_it_and_once_off_stays_off()
    {
        var main = MainUpdate.Instance;
        var seen = new List<bool?>();
        foreach (var enable in new[] { 0, 1, 0, 1 })
        {
            Config.GmEnable = enable;
            main.CheckGMComponent();
            seen.Add(main.Object.Get<GMComp>()?.Enabled);
        }
        Assert.Equal([null, true, false, false], seen);
    }

    [Fact]
    public void Memory_is_collected_seldom_and_only_when_it_runs_short()
    {
        MemoryData? memory = null;
        bool IsDue(long now) => pacer.IsDue(now / 1000f, now, () => memory);

        Assert.False(IsDue(10_000_000));
        pacer.Start(-20_000);
        // The interval is over, but the program is too young.
        Assert.False(IsDue(589_000));
        memory = new MemoryData { freeMemory = 100, totalMemory = 1199 };
        Assert.False(IsDue(590_000));
        // That was a check, too.
        memory = new MemoryData { freeMemory = 99, totalMemory = 1199 };
        Assert.False(IsDue(1_189_000));
        Assert.True(IsDue(1_190_000));
        memory = new MemoryData { freeMemory = 100, totalMemory = 1200 };
        Assert.True(IsDue(1_790_000));

        // Either kind of collection puts off the other.
        Assert.False(pacer.IsDueWhenLow(1_849_000));
        Assert.True(pacer.IsDueWhenLow(1_850_000));
        memory = null;
        Assert.False(IsDue(2_449_000));
        Assert.True(IsDue(2_450_000));

        Config.maxGCTime = 0;
        Assert.False(IsDue(9_000_000));
        Assert.True(pacer.IsDueWhenLow(9_000_000));
    }
}
