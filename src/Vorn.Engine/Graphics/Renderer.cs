namespace Vorn.Engine;

/// <summary>Draws the world through its cameras, the interface and full-screen pictures.</summary>
public sealed class Renderer
{
    readonly App app;

    internal Renderer(App app) => this.app = app;

    /// <summary>Step 8 of a frame: all cameras in their order, each with its canvases.</summary>
    internal void DrawCameras() => _ = app;
}
