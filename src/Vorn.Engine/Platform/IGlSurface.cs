namespace Vorn.Engine.Platform;

/// <summary>
/// A window that OpenGL renders into. Its context is current on the main thread; its default framebuffer has no depth or
/// stencil buffer.
/// </summary>
interface IGlSurface
{
    /// <summary>The window's current size in physical pixels; <see cref="Letterbox"/> scales the frame to it.</summary>
    (int Width, int Height) VisibleSize { get; }

    /// <summary>Returns the address of an OpenGL function.</summary>
    nint GetProcAddress(string function);
}
