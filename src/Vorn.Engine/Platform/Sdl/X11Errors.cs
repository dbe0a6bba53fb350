using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>
/// By default Xlib exits the process when the X server rejects a request, such as an OpenGL context on a remote display.
/// With a handler that ignores the error, the call fails instead and SDL reports the failure.
/// </summary>
static unsafe partial class X11Errors
{
    public static void InstallHandler()
    {
        if (SDL_GetCurrentVideoDriver() == "x11") XSetErrorHandler(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Ignore(nint display, nint error) => 0;

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}
