namespace Vorn.Engine;

/// <summary>
/// A running program: its world, clocks, input, drawing and services, and the frame that steps them. It belongs to the
/// thread that made it, where <see cref="Current"/> finds it; tests run one on each thread.
/// </summary>
public sealed class App : IDisposable
{
    [ThreadStatic] static App? current;

    readonly AppSetup setup;
    readonly List<WindowEvent> events = [];
    readonly MainThread mainThread;

    public App(AppSetup setup)
    {
        if (current != null) throw new InvalidOperationException("This thread runs an app already.");
        current = this;
        this.setup = setup;
        Log = new Log(setup.Echo);
        Clock = new Clock(setup.Time) { FrameLength = setup.FrameLength };
        mainThread = new MainThread(this);
        Routines = new Routines(this);
        World = new World(this);
        Screen = new Screen(setup.Window);
        Input = new Input(this);
        Canvases = new Canvases(this);
        Renderer = new Renderer(this, setup.Graphics);
        Gui = new Gui(this);
    }

    /// <summary>The app of this thread.</summary>
    public static App Current => current ?? throw new InvalidOperationException("No app runs on this thread.");

    public Log Log { get; }
    public Clock Clock { get; }
    public World World { get; }
    public Screen Screen { get; }
    public Input Input { get; }
    public Renderer Renderer { get; }
    public Gui Gui { get; }

    /// <summary>Minimised: nothing is drawn and game time stands still.</summary>
    public bool Paused { get; private set; }

    public bool Focused { get; private set; } = true;

    public bool Quitting { get; private set; }

    /// <summary>The system runs short of memory.</summary>
    public event Action? MemoryLow;

    internal Routines Routines { get; }
    internal Canvases Canvases { get; }
    internal IWindow Window => setup.Window;

    /// <summary>Ends the program after this frame.</summary>
    public void Quit() => Quitting = true;

    /// <summary>From any thread: runs the call on the main thread at the start of its next frame.</summary>
    public void Post(Action call) => mainThread.Post(call);

    /// <summary>Runs a call so that a failure of it is logged and ends only itself.</summary>
    public void Guard(Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    public void Run()
    {
        while (!Quitting) Step();
    }

    /// <summary>One frame, from the first event to the picture on the screen.</summary>
    public void Step()
    {
        Clock.Advance();
        TakeEvents();
        mainThread.RunPosted();

        while (Clock.TakeFixedStep()) World.Run(Hook.FixedUpdate);
        World.RunFirstFrames();
        World.Run(Hook.Update);
        Routines.ResumeFrame();
        World.Run(Hook.Animate);
        World.Run(Hook.LateUpdate);
        World.Run(Hook.Particles);

        Canvases.Rebuild();
        Renderer.DrawCameras();
        Gui.RunPasses();
        Routines.ResumeFrameEnd();

        World.DestroyDoomed();
        Log.Deliver();
        Renderer.Present();
        Window.Present();
    }

    public void Dispose()
    {
        if (current != this) return;
        World.Run(Hook.Quit);
        Routines.StopAll();
        World.DestroyAll();
        Log.Deliver();
        setup.Graphics.Dispose();
        setup.Window.Dispose();
        current = null;
    }

    void TakeEvents()
    {
        events.Clear();
        Window.Collect(events);
        foreach (var happened in events)
        {
            TakeLifeCycle(happened.Kind);
            Input.Take(happened);
        }
        Input.BeginFrame();
    }

    void TakeLifeCycle(WindowEventKind kind)
    {
        switch (kind)
        {
            case WindowEventKind.Focused or WindowEventKind.Unfocused:
                Focused = kind == WindowEventKind.Focused;
                World.Run(Hook.Focus);
                break;
            case WindowEventKind.Minimised or WindowEventKind.Restored:
                Paused = kind == WindowEventKind.Minimised;
                World.Run(Hook.Pause);
                break;
            case WindowEventKind.MemoryLow:
                Guard(() => MemoryLow?.Invoke());
                break;
            case WindowEventKind.CloseRequested:
                Quit();
                break;
        }
    }
}
