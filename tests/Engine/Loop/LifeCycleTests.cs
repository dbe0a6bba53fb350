/*
 * Checks pausing, closing and frame pacing. Window events are queued through Push and handled by
 * the next step or run, and a recorder component keeps the order of its update, pause and focus
 * calls. The pacing test uses a manual clock instead of the stage.
 */
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class LifeCycleTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    sealed class LifeCycleRecorder : Component
    {
        public List<string> Calls { get; } = [];

        protected internal override void OnUpdate() => Calls.Add("update");

        protected internal override void OnPause(bool paused) => Calls.Add($"pause {paused}");

        protected internal override void OnFocus(bool focused) => Calls.Add($"focus {focused}");
    }

    void Push(WindowEventKind kind) => stage.Window.Push(new WindowEvent(kind));

    [Fact]
    public void Minimised_app_pauses_and_game_time_excludes_the_pause()
    {
        var witness = stage.World.Create("witness").Add<LifeCycleRecorder>();
        stage.Step(0.1, frames: 2);
        Push(WindowEventKind.Unfocused);
        Push(WindowEventKind.Minimised);
        stage.Step(0.1);
        // A press made while minimised has to wait and is reported as Began in the first frame
        // after restoring.
        Push(WindowEventKind.PointerPressed);
        stage.Step(60, frames: 10);
        Assert.Equal(["update", "update", "focus False", "pause True"], witness.Calls);

        Push(WindowEventKind.Restored);
        stage.Step(60);
        Assert.Equal(TouchPhase.Began, stage.App.Input.Touches[0].Phase);
        stage.Step(0.1);
        Assert.Equal(["pause False", "update", "update"], witness.Calls[4..]);
        // Game time equals the four 0.1 s steps. Real time also has the eleven 60 s steps, so it
        // reaches 660.4.
        Assert.Equal(0.4f, stage.App.Clock.Time, 0.001f);
        Assert.Equal(660.4f, stage.App.Clock.RealTime, 0.01f);
    }

    [Fact]
    public void Closing_the_window_ends_the_run_even_while_minimised()
    {
        Push(WindowEventKind.Minimised);
        stage.Step();
        Push(WindowEventKind.CloseRequested);
        // This call returns only if the close request gets through; otherwise the test would hang.
        stage.App.Run();
        Assert.True(stage.App.Quitting);
    }

    [Fact]
    public void Frames_are_paced_evenly_regardless_of_their_cost()
    {
        var time = new ManualTime();
        var pace = new FramePacer(time);
        // Plays one frame: the work passes, the pacer names the rest, and the rest passes too, so
        // the next call starts where the pacer wanted it.
        double Rest(double work, int rate)
        {
            time.Advance(work);
            var rest = pace.UntilNext(rate).TotalSeconds;
            time.Advance(rest);
            return rest;
        }
        Assert.Equal(0.015, Rest(0.010, 40), 1e-6);
        Assert.Equal(0.020, Rest(0.005, 40), 1e-6);
        // A frame that overran by 5 ms is followed by a shorter one; a very long frame is not compensated.
        Assert.Equal(0, Rest(0.030, 40), 1e-6);
        // 25 ms per frame at rate 40, less 5 ms of overrun and 10 ms of work, leaves 10.
        Assert.Equal(0.010, Rest(0.010, 40), 1e-6);
        Assert.Equal(0, Rest(3, 40), 1e-6);
        // This frame and the next last 10 and 15 ms, 25 together, so no long run of frames without
        // rest follows.
        Assert.Equal(0, Rest(0.010, 40), 1e-6);
        Assert.Equal(0.005, Rest(0.010, 40), 1e-6);
        // A rate of -1 is paced at 60 frames per second.
        Assert.Equal(1 / 60.0, Rest(0, -1), 1e-6);
    }
}
