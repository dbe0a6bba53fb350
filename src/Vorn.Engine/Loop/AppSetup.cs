using Vorn.Engine.Headless;

namespace Vorn.Engine;

/// <summary>What a program stands on. As it is, nothing is seen or heard and nothing outside the process is touched.</summary>
public sealed class AppSetup
{
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>When set, each frame counts as this many seconds.</summary>
    public float? FrameLength { get; init; }

    public IWindow Window { get; init; } = new HeadlessWindow();

    public IGraphicsDevice Graphics { get; init; } = new RecordingDevice();

    /// <summary>Gets each log line at once, on the thread that writes it.</summary>
    public Action<LogEntry> Echo { get; init; } = static _ => { };
}
