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
            calls.Add($"{name} closed");
        }
    }

    [Fact]
    public void Routines_start_at_once_and_go_on_once_a_frame()
    {
        var host = AddHost();
        var first = host.Start(Steps("a", null, Wait.Seconds(2.5f), null));
        host.Start(Steps("b", first));
        Assert.Equal(["a@0", "b@0"], calls);
        stage.Step(1, frames: 4);
        Assert.Equal(["a@0", "b@0", "a@1", "a@3", "a done@4", "a closed", "b done@4", "b closed"], calls);
    }

    [Fact]
    public void A_routine_ends_with_its_component_and_alone_when_it_fails()
    {
        var host = AddHost();
        var routine = host.Start(Steps("a", Wait.Until(() => false)));
        host.Start(Steps("bad", Wait.Until(() => throw new InvalidOperationException("no answer"))));
        stage.Step();
        host.Destroy();
        stage.Step(frames: 2);
        Assert.Equal(["a@0", "bad@0", "bad closed", "a closed"], calls);
        Assert.True(routine.Ended);
        Assert.Single(stage.Lines, line => line.Text.Contains("no answer"));
    }

    sealed class Steady : Component
    {
        public int Steps;

        protected internal override void OnFixedUpdate() => Steps++;
    }

    [Fact]
    public void Fixed_steps_keep_up_with_game_time_but_never_pile_up()
    {
        var steady = stage.World.Create("steady").Add<Steady>();
        stage.Step();
        var before = steady.Steps;
        stage.Step(0.02, frames: 50);
        Assert.InRange(steady.Steps - before, 49, 51);
        before = steady.Steps;
        stage.Step(60);
        Assert.InRange(steady.Steps - before, 1, 10);
    }

    [Fact]
    public void Log_lines_reach_their_listeners_on_the_main_thread_and_a_failing_listener_ends_nothing()
    {
        var heard = new List<string>();
        stage.App.Log.Received += entry =>
        {
            heard.Add($"{entry.Text}@{Environment.CurrentManagedThreadId}");
            if (entry.Text == "boom") throw new InvalidOperationException();
            if (entry.Text == "again") stage.App.Log.Info("again");
        };
        var other = new Thread(() => stage.App.Log.Info("boom"));
        other.Start();
        other.Join();
        stage.App.Log.Info("again");
        stage.Step();
        stage.Step();
        var here = Environment.CurrentManagedThreadId;
        Assert.Equal([$"boom@{here}", $"again@{here}", $"again@{here}"], heard);
    }
}
