using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>
/// The X library ends the program when the display refuses a request, for example an OpenGL context over a remote connection.
/// Ignored, the call that made the request fails instead, and SDL reports it.
/// </summary>
static unsafe partial class DisplayErrors
{
    public static void Survive()
    {
        if (SDL_GetCurrentVideoDriver() == "x11") XSetErrorHandler(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Ignore(nint display, nint error) => 0;

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}
