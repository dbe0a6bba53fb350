/*
 * Checks what a frame does with coroutines, fixed updates and log entries. The coroutine tests
 * record name@frame in a shared list, so order and timing are asserted together. The stage is
 * stepped with chosen frame times, which decide how many waits and fixed steps fall due.
 */
namespace Vorn.Engine.Tests;

public sealed class FrameTests : IDisposable
{
    readonly Stage stage = new();
    readonly List<string> calls = [];

    public void Dispose() => stage.Dispose();

    sealed class Host : Component;

    Host AddHost() => stage.World.Create("host").Add<Host>();

    IEnumerator<Wait?> Steps(string name, params Wait?[] waits)
    {
        try
        {
            foreach (var wait in waits)
            {
                calls.Add($"{name}@{stage.App.Clock.Frame}");
                yield return wait;
            }
            calls.Add($"{name} done@{stage.App.Clock.Frame}");
        }
        finally
        {
            // A finally block also runs when an unfinished iterator is disposed, so "closed"
            // without "done" marks a coroutine that was stopped early.
            calls.Add($"{name} closed");
        }
    }

    [Fact]
    public void Coroutines_start_immediately_and_resume_once_per_frame()
    {
        var host = AddHost();
        // Frames last 1 s. The 2.5 s count from the creation of the wait at time 0 and are over at
        // frame 3; counted from the yield at frame 1, they would last until frame 4.
        var first = host.Start(Steps("a", null, Wait.Seconds(2.5f), null));
        host.Start(Steps("b", first));
        Assert.Equal(["a@0", "b@0"], calls);
        stage.Step(1, frames: 4);
        Assert.Equal(["a@0", "b@0", "a@1", "a@3", "a done@4", "a closed", "b done@4", "b closed"], calls);
    }

    sealed class FailingWait : Wait
    {
        public override bool IsDone => throw new InvalidOperationException("no answer");
    }

    [Fact]
    public void Coroutine_stops_with_its_component_and_a_failure_stops_no_other()
    {
        var host = AddHost();
        // This wait outlasts the test, so only destroying the component can end the coroutine.
        var routine = host.Start(Steps("a", Wait.Seconds(99)));
        host.Start(Steps("bad", new FailingWait()));
        stage.Step();
        host.DestroyComponent();
        stage.Step(frames: 2);
        Assert.Equal(["a@0", "bad@0", "bad closed", "a closed"], calls);
        Assert.True(routine.Ended);
        Assert.Single(stage.Lines, line => line.Text.Contains("no answer"));
    }

    sealed class FixedStepCounter : Component
    {
        public int Steps;

        protected internal override void OnFixedUpdate() => Steps++;
    }

    [Fact]
    public void Fixed_steps_follow_game_time_without_building_a_backlog()
    {
        var steady = stage.World.Create("steady").Add<FixedStepCounter>();
        stage.Step();
        var before = steady.Steps;
        stage.Step(0.02, frames: 50);
        // 50 frames of 0.02 s make 1 s of game time. One step more or less allows for rounding.
        Assert.InRange(steady.Steps - before, 49, 51);
        before = steady.Steps;
        stage.Step(60);
        // At the same pace, 60 s would need about 3,000 steps, so most of the long frame is
        // dropped.
        Assert.InRange(steady.Steps - before, 1, 10);
    }

    [Fact]
    public void Log_listeners_run_on_the_main_thread_and_their_exceptions_are_contained()
    {
        var received = new List<string>();
        stage.App.Log.Received += entry =>
        {
            received.Add($"{entry.Text}@{Environment.CurrentManagedThreadId}");
            if (entry.Text == "boom") throw new InvalidOperationException();
            // This entry has to wait for the next frame. Delivered in the same one, it would log
            // itself without end.
            if (entry.Text == "again") stage.App.Log.Info("again");
        };
        var other = new Thread(() => stage.App.Log.Info("boom"));
        other.Start();
        // Waiting for the thread puts "boom" into the log before "again", which fixes the expected
        // order.
        other.Join();
        stage.App.Log.Info("again");
        stage.Step();
        stage.Step();
        var here = Environment.CurrentManagedThreadId;
        Assert.Equal([$"boom@{here}", $"again@{here}", $"again@{here}"], received);
    }
}
