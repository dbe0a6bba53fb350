namespace Vorn.Engine;

/// <summary>
/// The running application: its world, clock, input, rendering and services, and the frame loop. It belongs to the thread
/// that created it, where <see cref="Current"/> returns it; tests run one app per thread.
/// </summary>
public sealed class App : IDisposable
{
    /// <summary>The exit code that requests a restart. The "play" script checks for the same value.</summary>
    public const int RestartCode = 75;

    [ThreadStatic] static App? current;

    const int PausedFrameRate = 10;

    readonly AppSetup setup;
    readonly FramePacer pacer;
    readonly List<WindowEvent> events = [];
    readonly MainThreadQueue mainThread;

    public App(AppSetup setup)
    {
        if (current != null) throw new InvalidOperationException("This thread runs an app already.");
        current = this;
        this.setup = setup;
        Log = new Log(setup.Echo);
        Clock = new Clock(setup.Time) { FixedDelta = setup.FixedDelta };
        pacer = new FramePacer(setup.Time);
        mainThread = new MainThreadQueue(this);
        Routines = new Routines(this);
        World = new World(this);
        Screen = new Screen(setup.Window);
        Input = new Input(this);
        Fonts = new Fonts(this, setup.Typefaces);
        TextEntry = new TextEntry(setup.Window, setup.TouchKeyboards);
        Canvases = new Canvases(this);
        RenderPipeline = new RenderPipeline(this, setup.Graphics);
        Gui = new Gui(this);
        Files = new Files(setup.Package, setup.Persistent, setup.Cache);
        Preferences = new Preferences(setup.Preferences, Log);
        Web = new Web(this, setup.Network, setup.Workers);
        Shell = new HostShell(this, setup.Shell);
        VoiceRecorder = new VoiceRecorder(this, setup.Microphone);
        Images = new Images(this, setup.ImageCodec);
        Bundles = new Bundles(this);
        BuiltIn = new BuiltInAssets(this);
    }

    /// <summary>The calling thread's app.</summary>
    public static App Current => current ?? throw new InvalidOperationException("No app runs on this thread.");

    public Log Log { get; }
    public Clock Clock { get; }
    public World World { get; }
    public Screen Screen { get; }
    public Input Input { get; }
    public RenderPipeline RenderPipeline { get; }
    public Gui Gui { get; }
    public AudioMixer Audio { get; } = new();
    public ISpeechCodec SpeechCodec => setup.SpeechCodec;
    public Files Files { get; }
    public Preferences Preferences { get; }
    public Web Web { get; }
    public HostShell Shell { get; }
    public Device Device => setup.Device;
    public Random Random => setup.Random;
    public Images Images { get; }
    public Bundles Bundles { get; }
    public BuiltInAssets BuiltIn { get; }

    /// <summary>True while the window is minimised: nothing is drawn and game time stops.</summary>
    public bool Paused { get; private set; }

    public bool Focused { get; private set; } = true;

    public bool Quitting { get; private set; }

    public int ExitCode { get; private set; }

    /// <summary>The frame rate cap; -1 uses the engine's default.</summary>
    public int TargetFrameRate { get; set; } = -1;

    /// <summary>Raised when the system is low on memory.</summary>
    public event Action? MemoryLow;

    internal Routines Routines { get; }
    internal Canvases Canvases { get; }
    internal Fonts Fonts { get; }
    internal TextEntry TextEntry { get; }
    internal VoiceRecorder VoiceRecorder { get; }
    internal IVideoDecoder VideoDecoder => setup.VideoDecoder;
    internal IWindow Window => setup.Window;

    /// <summary>Quits after the current frame.</summary>
    public void Quit(int exitCode = 0)
    {
        Quitting = true;
        ExitCode = exitCode;
    }

    /// <summary>Quits with <see cref="RestartCode"/>, which asks the launcher to start the app again.</summary>
    public void Restart() => Quit(RestartCode);

    /// <summary>Queues a call to run on the main thread at the start of the next frame. Thread-safe.</summary>
    public void Post(Action call) => mainThread.Post(call);

    /// <summary>Runs work on a worker thread; a routine can wait for it with <see cref="Wait.For"/>.</summary>
    public Task<T> RunInBackground<T>(Func<T> work) =>
        Task.Factory.StartNew(work, CancellationToken.None, TaskCreationOptions.None, setup.Workers);

    /// <summary>Runs a call and logs any exception instead of propagating it.</summary>
    public void Guard(Action call) => Guard(call, static action => action());

    /// <summary>Like <see cref="Guard(Action)"/>; with a static lambda it allocates nothing.</summary>
    public void Guard<T>(T argument, Action<T> call)
    {
        try
        {
            call(argument);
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
            setup.Sleep(pacer.UntilNext(Paused ? PausedFrameRate : TargetFrameRate));
        }
    }

    /// <summary>Runs one frame (see docs/frame.md). While paused, it only processes window events.</summary>
    public void Step()
    {
        if (Paused) Clock.Skip();
        else Clock.Advance();
        PollEvents();
        if (Paused) return;
        Input.BeginFrame();
        setup.Audio.Update(Audio, Clock.UnscaledDelta);
        mainThread.RunPosted();

        while (Clock.TakeFixedStep()) World.Run(Hook.FixedUpdate);
        World.RunFirstFrames();
        World.Run(Hook.Update);
        Routines.ResumeFrame();
        World.Run(Hook.Animate);
        World.Run(Hook.LateUpdate);
        World.Run(Hook.Particles);

        Canvases.Rebuild();
        RenderPipeline.DrawCameras();
        Gui.RunPasses();
        Routines.ResumeFrameEnd();

        World.FlushDestroyQueue();
        Log.Deliver();
        Preferences.Save();
        RenderPipeline.Present();
        Window.Present();
    }

    public void Dispose()
    {
        if (current != this) return;
        World.Run(Hook.Quit);
        Routines.StopAll();
        World.DestroyAll();
        Web.Dispose();
        VoiceRecorder.Dispose();
        Preferences.Save();
        Log.Deliver();
        setup.Audio.Dispose();
        setup.Graphics.Dispose();
        setup.Window.Dispose();
        current = null;
    }

    void PollEvents()
    {
        events.Clear();
        Window.PollEvents(events);
        foreach (var windowEvent in events)
        {
            HandleLifecycleEvent(windowEvent.Kind);
            Input.Enqueue(windowEvent);
        }
    }

    void HandleLifecycleEvent(WindowEventKind kind)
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
