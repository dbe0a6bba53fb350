/*
 * Opens an SDL window with an OpenGL 3.3 core context and offers it as an IWindow and IGlSurface
 * that shows pictures but reports no input. The constructor does all the setup, and Present swaps
 * the buffers. Both native handles live until Dispose.
 */
using SDL;
using Vorn.Engine;
using Vorn.Engine.Platform;
using static SDL.SDL3;

namespace Vorn.Bench;

/// <summary>A window that only shows pictures.</summary>
sealed unsafe class BareWindow : IWindow, IGlSurface
{
    readonly SDL_Window* window;
    readonly SDL_GLContextState* context;

    public BareWindow(int width, int height)
    {
        (Width, Height) = (width, height);
        // Mesa then works off the calls on a thread of its own.
        SDL_setenv_unsafe("mesa_glthread", "true", 0);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new StartFailure($"There is no display: {SDL_GetError()}.");
        // SDL reads these attributes when it creates the window and the context, so they have to
        // be set first.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        window = SDL_CreateWindow("Vorn", width, height, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        context = SDL_GL_CreateContext(window);
        // Acts on the context that was just made current. With 0, Present doesn't wait for the
        // display's refresh.
        SDL_GL_SetSwapInterval(0);
    }

    public int Width { get; }

    public int Height { get; }

    public string Clipboard { get; set; } = "";

    public (int Width, int Height) VisibleSize => (Width, Height);

    public nint Find(string function) => SDL_GL_GetProcAddress(function);

    public void Collect(List<WindowEvent> events) => SDL_PumpEvents();

    public void Present() => SDL_GL_SwapWindow(window);

    public void EnterText(Rect? area) { }

    public void Dispose()
    {
        // The context goes before its window, and SDL itself goes last.
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        SDL_Quit();
    }
}
