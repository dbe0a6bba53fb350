/*
 * Fills the window with black bars and one coloured rectangle, using only OpenGL clears. It looks
 * up its five functions at each call, so an OpenGL context must be current, and it leaves the
 * scissor test on with the rectangle of the given fit.
 */
using SDL;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>Stands in for the renderer: a plain colour where the picture belongs. Goes as soon as something draws.</summary>
static unsafe class PlainPicture
{
    const uint Scissor = 0x0C11, ColorBuffer = 0x4000;

    public static void Draw(PictureFit fit)
    {
        var enable = (delegate* unmanaged<uint, void>)SDL_GL_GetProcAddress("glEnable"u8);
        var disable = (delegate* unmanaged<uint, void>)SDL_GL_GetProcAddress("glDisable"u8);
        var scissor = (delegate* unmanaged<int, int, int, int, void>)SDL_GL_GetProcAddress("glScissor"u8);
        var color = (delegate* unmanaged<float, float, float, float, void>)SDL_GL_GetProcAddress("glClearColor"u8);
        var clear = (delegate* unmanaged<uint, void>)SDL_GL_GetProcAddress("glClear"u8);
        // A clear obeys the scissor rectangle, so the one left by the previous call would keep the
        // bars from being cleared.
        disable(Scissor);
        color(0, 0, 0, 1);
        clear(ColorBuffer);
        enable(Scissor);
        scissor(fit.X, fit.Y, fit.Width, fit.Height);
        color(0.16f, 0.29f, 0.42f, 1);
        clear(ColorBuffer);
    }
}
