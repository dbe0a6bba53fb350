/*
 * Tests the frame loop that MainUpdate drives: the order of managers and components, the start of
 * optional downloads, the debug overlay and the timing of garbage collections. Tests of the loop
 * step a GameStage and read its log or the singletons, while the limits of MemoryPacer are tested
 * on a pacer alone, with made-up times and memory readings.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Game.Tests;

public sealed class MainUpdateTests : IDisposable
{
    readonly GameStage stage = new();
    readonly MemoryPacer pacer = new();

    public void Dispose() => stage.Dispose();

    sealed class UpdateCallback : Component
    {
        public Action Update = () => { };

        protected override void OnUpdate() => Update();
    }

    [Fact]
    public void Managers_update_before_components_and_an_exception_does_not_skip_later_ones()
    {
        var calls = new List<string>();
        var older = stage.App.World.Create("older").Add<UpdateCallback>();
        stage.BootToLogin();
        older.Update = () => calls.Add("component");
        // The connection monitor throws every frame; the frame rate monitor is updated after it.
        NotificationManager.Instance.AddCommand(NoticeCommand.BEFORE_TRY_RECONNECT, name =>
        {
            calls.Add("manager");
            throw new InvalidOperationException(name);
        });
        NetworkStateManager.Instance.StartCheckIsNetWorkOffline();
        var rate = FPSManager.Instance.CurFPS;
        stage.Step(0.1, frames: 2);
        Assert.Equal(["manager", "component", "manager", "component"], calls);
        // Frames of 0.1 s lower the measured rate, which can only happen if the monitor ran in
        // spite of the exception.
        Assert.True(FPSManager.Instance.CurFPS < rate);
        Assert.Equal(2, stage.Errors.Count());
    }

    [Fact]
    public void Optional_downloads_start_the_frame_after_their_list_arrives()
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
    public void Debug_overlay_appears_when_the_server_allows_it_and_stays_off_once_disabled()
    {
        var main = MainUpdate.Instance;
        var seen = new List<bool?>();
        // Before it is first allowed, the overlay does not exist, hence null. The 0 after a 1
        // disables it, and the last 1 does not bring it back.
        foreach (var enable in new[] { 0, 1, 0, 1 })
        {
            Config.GmEnable = enable;
            main.CheckGMComponent();
            seen.Add(main.Object.Get<GMComp>()?.Enabled);
        }
        Assert.Equal([null, true, false, false], seen);
    }

    [Fact]
    public void Server_clock_that_is_behind_the_device_does_not_delay_collections()
    {
        stage.BootToLogin();
        var serverTime = new SyncServerTimeRsp { serverTime = TimeManager.Instance.NowTime - (8 * 3_600_000) };
        NetworkEventManager.Instance.InvokeCallBack((int)EProtocol.SyncServerTimeRsp, ProtobufTool.PSerialize(serverTime));
        // 21 frames of 30 s make 630 s, just past the 600 s interval. A clock set back by 8 hours
        // must not hold the collection up.
        stage.Step(30, frames: 21);
        Assert.Single(stage.Lines, static line => line.Text.StartsWith("[GC]超过600秒", StringComparison.Ordinal));
    }

    [Fact]
    public void Garbage_is_collected_rarely_and_only_when_memory_is_low()
    {
        MemoryData? memory = null;
        bool IsDue(float now) => pacer.IsDue(now, () => memory);

        Assert.False(IsDue(10_000));
        pacer.Start(-20);
        // The interval has elapsed, but the game has not run long enough.
        Assert.False(IsDue(589));
        memory = new MemoryData { freeMemory = 100, totalMemory = 1199 };
        Assert.False(IsDue(590));
        // The previous call counted as a check and restarted the interval.
        memory = new MemoryData { freeMemory = 99, totalMemory = 1199 };
        Assert.False(IsDue(1_189));
        Assert.True(IsDue(1_190));
        // With 100 free and a total of 1,199, nothing was due at 590. One less free, or a total of
        // 1,200, is enough.
        memory = new MemoryData { freeMemory = 100, totalMemory = 1200 };
        Assert.True(IsDue(1_790));

        // Each kind of collection postpones the other.
        Assert.False(pacer.IsDueWhenLow(1_849));
        // This is 60 s after the collection at 1,790. It restarts the longer interval as well, so
        // the next one is due at 1,850 + 600 = 2,450, where a missing reading does not prevent it.
        Assert.True(pacer.IsDueWhenLow(1_850));
        memory = null;
        Assert.False(IsDue(2_449));
        Assert.True(IsDue(2_450));

        // Zero switches off the regular collection only.
        Config.maxGCTime = 0;
        Assert.False(IsDue(9_000));
        Assert.True(pacer.IsDueWhenLow(9_000));
    }
}
