using SDL;
using Vorn.Engine.Platform.Gl;
using Vorn.Engine.Platform.Sdl;
using Vorn.Engine.Platform.Skia;

namespace Vorn.Engine.Platform;

/// <summary>How a program wants to be shown to a person.</summary>
/// <param name="Home">The folder in which all lies that the program writes.</param>
public sealed record DesktopOptions(string Title, string Home)
{
    /// <summary>Of the picture, in pixels; none chooses one that suits the display.</summary>
    public (int Width, int Height)? Size { get; init; }

    /// <summary>When set, each frame counts as this many seconds.</summary>
    public float? FrameLength { get; init; }

    /// <summary>What was installed: a folder or a zip file.</summary>
    public string? Package { get; init; }

    /// <summary>The game's servers run on this machine, so that no network is needed to reach them.</summary>
    public bool ServersAreHere { get; init; }
}

/// <summary>What a program stands on when a person plays it.</summary>
public static class Desktop
{
    /// <summary>Opens the window.</summary>
    /// <exception cref="StartFailure">There is no display or no OpenGL.</exception>
    public static AppSetup Open(DesktopOptions options)
    {
        _ = Task.Run(Rehearse);
        var window = new SdlWindow(options.Title, options.Size);
        var services = new DesktopServices
        {
            Home = options.Home,
            Package = options.Package,
            Dialogs = new SdlFileDialogs(window),
            ServersAreHere = options.ServersAreHere,
        };
        return services.AddTo(new AppSetup
        {
            Window = window,
            Graphics = new GlDevice(window),
            Typefaces = new SkiaTypefaces(),
            Sleep = static time => SDL3.SDL_DelayNS((ulong)time.TotalNanoseconds),
            FrameLength = options.FrameLength,
            Echo = Print,
        });
    }

    /// <summary>
    /// Shows a frame to nobody, on another thread, while this one waits for the window and the driver: that way its code is
    /// compiled when the first real frame needs it.
    /// </summary>
    static void Rehearse()
    {
        GlDevice.Rehearse();
        using var app = new App(new AppSetup());
        app.Step();
    }

    /// <summary>An error says itself what is wrong. Where it was logged, the log viewer and the error reports tell.</summary>
    static void Print(LogEntry entry)
    {
        var stack = entry.Kind == LogKind.Exception ? $"\n{entry.Stack}" : "";
        Console.Error.WriteLine($"{entry.Kind}: {entry.Text}{stack}".TrimEnd());
    }
}
