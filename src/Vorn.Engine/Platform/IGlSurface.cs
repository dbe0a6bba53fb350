namespace Vorn.Engine.Platform;

/// <summary>
/// A window that OpenGL draws into. Its context is current on the main thread; the buffer that it shows has colours only,
/// no depth and no stencil.
/// </summary>
interface IGlSurface
{
    /// <summary>What is seen now, in real pixels; the picture is scaled into it by <see cref="PictureFit"/>.</summary>
    (int Width, int Height) VisibleSize { get; }

    /// <summary>The address of an OpenGL function.</summary>
    nint Find(string function);
}
