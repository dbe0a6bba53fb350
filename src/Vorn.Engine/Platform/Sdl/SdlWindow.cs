using System.Numerics;
using SDL;
using static SDL.SDL_GLAttr;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>
/// The desktop window and its OpenGL context. SDL measures in points from the upper left corner; on a high-DPI display a
/// point is more than one pixel. SDL disables the screen saver while it runs.
/// </summary>
sealed unsafe class SdlWindow : IWindow, IGlSurface
{
    readonly SDL_GLContextState* context;
    readonly SdlEvents events;

    /// <param name="size">The render resolution; null picks a size that fits the display.</param>
    public SdlWindow(string title, (int Width, int Height)? size, TimeProvider time)
    {
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        // The focused text field draws the IME composition itself.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        // With XInput2, a quick touchpad tap clicks twice under window managers that raise a window on click.
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2"u8, "0"u8);
        SkipSlowProbes();
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw Failure("there is no display");
        X11Errors.InstallHandler();

        var (usable, density) = MeasureDisplay();
        var (width, height) = size ?? DefaultResolution.For((int)(usable.Y * density));
        Width = width;
        Height = height;
        Handle = Open(title, usable, density);
        if (Handle != null) context = SDL_GL_CreateContext(Handle);
        if (context == null) throw Failure("the graphics driver does not offer OpenGL 3.3");
        SDL_GL_SetSwapInterval(1);
        events = new SdlEvents(Handle, PointsToFrame, time);
    }

    public int Width { get; }

    public int Height { get; }

    public Rect? TextArea { get; private set; }

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    public (int Width, int Height) VisibleSize
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(Handle, &width, &height);
            return (width, height);
        }
    }

    public SDL_Window* Handle { get; }

    Letterbox Fit => new(Width, Height, VisibleSize.Width, VisibleSize.Height);

    public nint GetProcAddress(string function) => SDL_GL_GetProcAddress(function);

    public void PollEvents(List<WindowEvent> output) => events.Poll(output);

    public void Present() => SDL_GL_SwapWindow(Handle);

    public void SetTextInput(Rect? area)
    {
        if (area == TextArea) return;
        if (area is { } textField)
        {
            var corner = FrameToPoints(new Vector2(textField.X, textField.Top));
            var size = FrameToPoints(new Vector2(textField.Right, textField.Y)) - corner;
            var rect = new SDL_Rect { x = (int)corner.X, y = (int)corner.Y, w = (int)size.X, h = (int)size.Y };
            SDL_SetTextInputArea(Handle, &rect, 0);
            if (TextArea == null) SDL_StartTextInput(Handle);
        }
        else
        {
            SDL_StopTextInput(Handle);
        }
        TextArea = area;
    }

    public void Dispose()
    {
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(Handle);
        SDL_Quit();
    }

    /// <summary>Stops SDL from probing for Linux services that are absent; each probe takes longer than a frame.</summary>
    static void SkipSlowProbes()
    {
        static string? Env(string name) => Environment.GetEnvironmentVariable(name);

        if (!OperatingSystem.IsLinux()) return;
        if (Env("DISPLAY") != null && Env("WAYLAND_DISPLAY") == null) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11"u8);
        // Without a session bus, the D-Bus library would try to launch one.
        var hasBus = Env("DBUS_SESSION_BUS_ADDRESS") != null || File.Exists($"{Env("XDG_RUNTIME_DIR")}/bus");
        if (!hasBus) SDL_setenv_unsafe("DBUS_SESSION_BUS_ADDRESS", "disabled:", 0);
    }

    /// <summary>Returns the primary display's size without taskbars, in points, and its pixels per point.</summary>
    static (Vector2 Usable, float Density) MeasureDisplay()
    {
        var display = SDL_GetPrimaryDisplay();
        SDL_Rect usable;
        SDL_GetDisplayUsableBounds(display, &usable);
        var mode = SDL_GetCurrentDisplayMode(display);
        return (new Vector2(usable.w, usable.h), mode != null ? mode->pixel_density : 1);
    }

    /// <summary>Returns null if the driver is missing.</summary>
    SDL_Window* Open(string title, Vector2 usable, float density)
    {
        const ulong flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIGH_PIXEL_DENSITY;
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        var size = new Vector2(Width, Height) / density;
        // Shrink the window if the frame is larger than the display.
        size *= Math.Min(1, Math.Min(usable.X / size.X, usable.Y / size.Y));
        return SDL_CreateWindow(title, (int)MathF.Round(size.X), (int)MathF.Round(size.Y), (SDL_WindowFlags)flags);
    }

    static StartFailure Failure(string reason)
    {
        var details = SDL_GetError();
        SDL_Quit();
        return new StartFailure($"No window can be opened: {reason} ({details}).");
    }

    Vector2 PointsToFrame(float x, float y)
    {
        var density = SDL_GetWindowPixelDensity(Handle);
        return Fit.WindowToFrame(new Vector2(x * density, VisibleSize.Height - (y * density)));
    }

    Vector2 FrameToPoints(Vector2 framePoint)
    {
        var visible = Fit.FrameToWindow(framePoint);
        return new Vector2(visible.X, VisibleSize.Height - visible.Y) / SDL_GetWindowPixelDensity(Handle);
    }
}
