namespace Vorn.Engine;

/// <summary>
/// A running program: its world, clocks, input, drawing and services, and the frame that steps them. It belongs to the
/// thread that made it, where <see cref="Current"/> finds it; tests run one on each thread.
/// </summary>
public sealed class App : IDisposable
{
    /// <summary>The exit code that asks for another start; "play" knows it, too.</summary>
    public const int RestartCode = 75;

    [ThreadStatic] static App? current;

    const int PausedFrameRate = 10;

    readonly AppSetup setup;
    readonly FramePace pace;
    readonly List<WindowEvent> events = [];
    readonly MainThread mainThread;

    public App(AppSetup setup)
    {
        if (current != null) throw new InvalidOperationException("This thread runs an app already.");
        current = this;
        this.setup = setup;
        Log = new Log(setup.Echo);
        Clock = new Clock(setup.Time) { FrameLength = setup.FrameLength };
        pace = new FramePace(setup.Time);
        mainThread = new MainThread(this);
        Routines = new Routines(this);
        World = new World(this);
        Screen = new Screen(setup.Window);
        Input = new Input(this);
        Fonts = new Fonts(this, setup.Typefaces);
        TextEntry = new TextEntry(setup.Window, setup.TouchKeyboards);
        Canvases = new Canvases(this);
        Renderer = new Renderer(this, setup.Graphics);
        Gui = new Gui(this);
        Files = new Files(setup.Package, setup.Persistent, setup.Cache);
        Preferences = new Preferences(setup.Preferences, Log);
        Web = new Web(this, setup.Network, setup.Workers);
        Shell = new HostShell(this, setup.Shell);
        Pictures = new Pictures(this, setup.Pictures);
        Bundles = new Bundles(this);
        BuiltIn = new BuiltIn(this);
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
    public Files Files { get; }
    public Preferences Preferences { get; }
    public Web Web { get; }
    public HostShell Shell { get; }
    public Device Device => setup.Device;
    public Random Random => setup.Random;
    public Pictures Pictures { get; }
    public Bundles Bundles { get; }
    public BuiltIn BuiltIn { get; }

    /// <summary>Minimised: nothing is drawn and game time stands still.</summary>
    public bool Paused { get; private set; }

    public bool Focused { get; private set; } = true;

    public bool Quitting { get; private set; }

    /// <summary>What the program answers to whoever started it.</summary>
    public int ExitCode { get; private set; }

    /// <summary>Frames a second at most; -1 leaves it to the engine.</summary>
    public int TargetFrameRate { get; set; } = -1;

    /// <summary>The system runs short of memory.</summary>
    public event Action? MemoryLow;

    internal Routines Routines { get; }
    internal Canvases Canvases { get; }
    internal Fonts Fonts { get; }
    internal TextEntry TextEntry { get; }
    internal IWindow Window => setup.Window;

    /// <summary>Ends the program after this frame.</summary>
    public void Quit(int exitCode = 0) => (Quitting, ExitCode) = (true, exitCode);

    /// <summary>Ends the program like <see cref="Quit"/> and asks whoever started it to start it again.</summary>
    public void Restart() => Quit(RestartCode);

    /// <summary>From any thread: runs the call on the main thread at the start of its next frame.</summary>
    public void Post(Action call) => mainThread.Post(call);

    /// <summary>Does work beside the main thread; a routine waits for it with <see cref="Wait.For"/>.</summary>
    public Task<T> Work<T>(Func<T> work) =>
        Task.Factory.StartNew(work, CancellationToken.None, TaskCreationOptions.None, setup.Workers);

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
        while (!Quitting)
        {
            Step();
            setup.Sleep(pace.UntilNext(Paused ? PausedFrameRate : TargetFrameRate));
        }
    }

    /// <summary>One frame, from the first event to the picture on the screen. A pause holds it up behind its events.</summary>
    public void Step()
    {
        if (Paused) Clock.Skip();
        else Clock.Advance();
        TakeEvents();
        if (Paused) return;
        Input.BeginFrame();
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
        Preferences.Save();
        Renderer.Present();
        Window.Present();
    }

    public void Dispose()
    {
        if (current != this) return;
        World.Run(Hook.Quit);
        Routines.StopAll();
        World.DestroyAll();
        Web.Dispose();
        Preferences.Save();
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
