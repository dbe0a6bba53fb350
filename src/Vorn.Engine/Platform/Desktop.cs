using SDL;
using Vorn.Engine.Platform.Sdl;

namespace Vorn.Engine.Platform;

/// <summary>What a program stands on when a person plays it.</summary>
public static class Desktop
{
    /// <summary>Opens the window.</summary>
    /// <param name="size">Of the picture, in pixels; null chooses one that suits the display.</param>
    /// <param name="frameLength">When set, each frame counts as this many seconds.</param>
    /// <exception cref="StartFailure">There is no display or no OpenGL.</exception>
    public static AppSetup Open(string title, (int Width, int Height)? size = null, float? frameLength = null) => new()
    {
        Window = new SdlWindow(title, size),
        Sleep = static time => SDL3.SDL_DelayNS((ulong)time.TotalNanoseconds),
        FrameLength = frameLength,
        Echo = static entry => Console.Error.WriteLine($"{entry.Kind}: {entry.Text}\n{entry.Stack}".TrimEnd()),
    };
}
