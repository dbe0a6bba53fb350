using System.Numerics;
using SDL;
using static SDL.SDL_GLAttr;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>
/// The window on the desktop and its OpenGL context. SDL counts in points from the upper left corner; on a dense display a
/// point is more than one pixel. SDL keeps the display awake as long as it runs.
/// </summary>
sealed unsafe class SdlWindow : IWindow, IGlSurface
{
    readonly SDL_GLContextState* context;
    readonly SdlEvents events;

    /// <param name="size">Of the picture; null chooses one that suits the display.</param>
    public SdlWindow(string title, (int Width, int Height)? size)
    {
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        // The field that takes the text draws what an input method composes.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        // With this extension a quick tap on a touchpad clicks twice under window managers that raise a clicked window.
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2"u8, "0"u8);
        LeaveOutSearches();
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw Failure("there is no display");
        DisplayErrors.Survive();

        var (usable, density) = MeasureDisplay();
        (Width, Height) = size ?? PictureSize.For((int)(usable.Y * density));
        Handle = Open(title, usable, density);
        if (Handle != null) context = SDL_GL_CreateContext(Handle);
        if (context == null) throw Failure("the graphics driver does not offer OpenGL 3.3");
        SDL_GL_SetSwapInterval(1);
        events = new SdlEvents(Handle, ToPicture);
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

    PictureFit Fit => new(Width, Height, VisibleSize.Width, VisibleSize.Height);

    public nint Find(string function) => SDL_GL_GetProcAddress(function);

    public void Collect(List<WindowEvent> happened) => events.Collect(happened);

    public void Present() => SDL_GL_SwapWindow(Handle);

    public void EnterText(Rect? area)
    {
        if (area == TextArea) return;
        if (area is { } place)
        {
            var corner = ToPoints(new Vector2(place.X, place.Top));
            var size = ToPoints(new Vector2(place.Right, place.Y)) - corner;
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

    /// <summary>On Linux, SDL looks for what the environment says isn't there; each search takes longer than a frame.</summary>
    static void LeaveOutSearches()
    {
        static string? Told(string name) => Environment.GetEnvironmentVariable(name);

        if (!OperatingSystem.IsLinux()) return;
        if (Told("DISPLAY") != null && Told("WAYLAND_DISPLAY") == null) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11"u8);
        // Without a session's bus, the library for it would try to start one.
        var hasBus = Told("DBUS_SESSION_BUS_ADDRESS") != null || File.Exists($"{Told("XDG_RUNTIME_DIR")}/bus");
        if (!hasBus) SDL_setenv_unsafe("DBUS_SESSION_BUS_ADDRESS", "disabled:", 0);
    }

    /// <summary>The primary display without its panels, in points, and its pixels a point.</summary>
    static (Vector2 Usable, float Density) MeasureDisplay()
    {
        var display = SDL_GetPrimaryDisplay();
        SDL_Rect usable;
        SDL_GetDisplayUsableBounds(display, &usable);
        var mode = SDL_GetCurrentDisplayMode(display);
        return (new Vector2(usable.w, usable.h), mode != null ? mode->pixel_density : 1);
    }

    /// <summary>Null when the driver is missing.</summary>
    SDL_Window* Open(string title, Vector2 usable, float density)
    {
        const ulong flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIGH_PIXEL_DENSITY;
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        var size = new Vector2(Width, Height) / density;
        // A picture that is larger than the display is shown smaller.
        size *= Math.Min(1, Math.Min(usable.X / size.X, usable.Y / size.Y));
        return SDL_CreateWindow(title, (int)MathF.Round(size.X), (int)MathF.Round(size.Y), (SDL_WindowFlags)flags);
    }

    static StartFailure Failure(string reason)
    {
        var details = SDL_GetError();
        SDL_Quit();
        return new StartFailure($"No window can be opened: {reason} ({details}).");
    }

    Vector2 ToPicture(float x, float y)
    {
        var density = SDL_GetWindowPixelDensity(Handle);
        return Fit.ToPicture(new Vector2(x * density, VisibleSize.Height - (y * density)));
    }

    Vector2 ToPoints(Vector2 place)
    {
        var visible = Fit.ToVisible(place);
        return new Vector2(visible.X, VisibleSize.Height - visible.Y) / SDL_GetWindowPixelDensity(Handle);
    }
}
