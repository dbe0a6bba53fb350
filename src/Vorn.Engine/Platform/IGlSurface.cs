namespace Vorn.Engine.Platform;

/// <summary>A window that OpenGL draws into. Its context is current on the main thread.</summary>
interface IGlSurface
{
    /// <summary>The size of what is seen now, in real pixels; the picture is scaled into it.</summary>
    (int Width, int Height) VisibleSize { get; }

    /// <summary>The address of an OpenGL function.</summary>
    nint Find(string function);
}
