using Vorn.Engine.Headless;
using Vorn.Engine.Platform;
using Vorn.Engine.Platform.Media;

namespace Vorn.Engine;

/// <summary>The platform services of an app. The defaults are headless and touch nothing outside the process.</summary>
public sealed record AppSetup
{
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>If set, a fixed time step: each frame counts as this many seconds.</summary>
    public float? FixedDelta { get; init; }

    public ITypefaces Typefaces { get; init; } = new BoxTypefaces();

    /// <summary>Null on platforms with a physical keyboard.</summary>
    public ITouchKeyboards? TouchKeyboards { get; init; }

    public IWindow Window { get; init; } = new HeadlessWindow();

    public IGraphicsDevice Graphics { get; init; } = new RecordingDevice();

    public IAudioOutput Audio { get; init; } = new SilentAudio();

    /// <summary>Null if the platform has none.</summary>
    public IMicrophone? Microphone { get; init; }

    public ISpeechCodec SpeechCodec { get; init; } = new AmrCodec();

    public IVideoDecoder VideoDecoder { get; init; } = new FakeVideoDecoder();

    /// <summary>Runs background work.</summary>
    public TaskScheduler Workers { get; init; } = new InlineTaskScheduler();

    /// <summary>The installed, read-only content.</summary>
    public IFileSource Package { get; init; } = new MemoryFiles("/package");

    public IFileStore Persistent { get; init; } = new MemoryFiles("/persistent");

    /// <summary>Files that may be deleted between runs.</summary>
    public IFileStore Cache { get; init; } = new MemoryFiles("/cache");

    public IFileStore Preferences { get; init; } = new MemoryFiles("/preferences");

    /// <summary>Creates the HTTP handler on the first web request.</summary>
    public Func<HttpMessageHandler> Network { get; init; } = static () => new FakeWeb();

    public Device Device { get; init; } = new FakeDevice();

    public IHostShell Shell { get; init; } = new DesktopShell();

    public Random Random { get; init; } = new();

    /// <summary>Sleeps the main thread between frames.</summary>
    public Action<TimeSpan> Sleep { get; init; } = Thread.Sleep;

    public IImageCodec ImageCodec { get; init; } = new SkiaImageCodec();

    /// <summary>Receives each log entry immediately, on the thread that logs it.</summary>
    public Action<LogEntry> Echo { get; init; } = static _ => { };
}
