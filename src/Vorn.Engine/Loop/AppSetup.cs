using Vorn.Engine.Headless;
using Vorn.Engine.Platform;

namespace Vorn.Engine;

/// <summary>What a program stands on. As it is, nothing is seen or heard and nothing outside the process is touched.</summary>
public sealed record AppSetup
{
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>When set, each frame counts as this many seconds.</summary>
    public float? FrameLength { get; init; }

    public ITypefaces Typefaces { get; init; } = new BoxTypefaces();

    /// <summary>Null where texts are typed on a real keyboard.</summary>
    public ITouchKeyboards? TouchKeyboards { get; init; }

    public IWindow Window { get; init; } = new HeadlessWindow();

    public IGraphicsDevice Graphics { get; init; } = new RecordingDevice();

    /// <summary>Where work beside the main thread is done.</summary>
    public TaskScheduler Workers { get; init; } = new SameThread();

    /// <summary>What was installed: it is read, never written.</summary>
    public IFileSource Package { get; init; } = new MemoryFiles("/package");

    public IFileStore Persistent { get; init; } = new MemoryFiles("/persistent");

    /// <summary>What may be lost from one run to the next.</summary>
    public IFileStore Cache { get; init; } = new MemoryFiles("/cache");

    public IFileStore Preferences { get; init; } = new MemoryFiles("/preferences");

    /// <summary>Called by the first web request.</summary>
    public Func<HttpMessageHandler> Network { get; init; } = static () => new FakeWeb();

    public Device Device { get; init; } = new FakeDevice();

    public IHostShell Shell { get; init; } = new DesktopShell();

    public Random Random { get; init; } = new();

    /// <summary>Lets the main thread sleep between two frames.</summary>
    public Action<TimeSpan> Sleep { get; init; } = Thread.Sleep;

    public IPictureCodec Pictures { get; init; } = new PictureCodec();

    /// <summary>Gets each log line at once, on the thread that writes it.</summary>
    public Action<LogEntry> Echo { get; init; } = static _ => { };
}
