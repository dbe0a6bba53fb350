using SDL;
using Vorn.Engine.Headless;
using Vorn.Engine.Platform.Gl;
using Vorn.Engine.Platform.Media;
using Vorn.Engine.Platform.Sdl;
using Vorn.Engine.Platform.Skia;

namespace Vorn.Engine.Platform;

/// <summary>Start-up options for the desktop platform.</summary>
/// <param name="Home">The folder for all files that the app writes.</param>
public sealed record DesktopOptions(string Title, string Home)
{
    /// <summary>The render resolution in pixels; null picks a size that fits the display.</summary>
    public (int Width, int Height)? Size { get; init; }

    /// <summary>Fills the window beside a frame of another shape.</summary>
    public Color BarColor { get; init; } = Color.Black;

    /// <summary>If set, a fixed time step: each frame counts as this many seconds.</summary>
    public float? FixedDelta { get; init; }

    /// <summary>The app's clock. It also measures double clicks, and each frame's budget for uploads to the GPU.</summary>
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>The installed content: a folder or a zip file.</summary>
    public string? Package { get; init; }

    /// <summary>True if the game servers run on this machine, so that no network connection is required.</summary>
    public bool LocalServers { get; init; }
}

/// <summary>Sets up the real platform services: an SDL window and sound device, OpenGL, Skia fonts and files on disk.</summary>
public static class Desktop
{
    /// <summary>Opens the window.</summary>
    /// <exception cref="StartFailure">There is no display, no OpenGL or no access to the files.</exception>
    public static AppSetup Open(DesktopOptions options)
    {
        _ = Task.Run(WarmUp);
        var window = new SdlWindow(options.Title, options.Size, options.Time);
        var services = new DesktopServices
        {
            Home = options.Home,
            Package = options.Package,
            Dialogs = new SdlFileDialogs(window),
            LocalServers = options.LocalServers,
        };
        var setup = new AppSetup
        {
            Time = options.Time,
            Window = window,
            Graphics = new GlDevice(window, options.Time) { BarColor = options.BarColor },
            Audio = SdlAudio.Open() ?? (IAudioOutput)new SilentAudio(),
            Microphone = new SdlMicrophone(),
            VideoDecoder = new FfmpegDecoder(),
            Typefaces = new SkiaTypefaces(),
            Sleep = static time => SDL3.SDL_DelayNS((ulong)time.TotalNanoseconds),
            FixedDelta = options.FixedDelta,
            Echo = new DesktopLog(Path.Combine(options.Home, "game.log"), Console.Error).Write,
        };
        try
        {
            return services.AddTo(setup);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new StartFailure($"{options.Title} can't open its files: {e.Message}");
        }
    }

    /// <summary>
    /// Runs one headless frame on another thread while the main thread waits for the window and the driver, so that the
    /// frame code is already JIT-compiled for the first real frame.
    /// </summary>
    static void WarmUp()
    {
        GlDevice.WarmUp();
        using var app = new App(new AppSetup());
        app.Step();
    }
}
