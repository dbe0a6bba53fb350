namespace Vorn.Engine;

/// <summary>All canvases of the 2D toolkit.</summary>
sealed class Canvases
{
    readonly App app;

    internal Canvases(App app) => this.app = app;

    /// <summary>Step 7 of a frame: places of nodes are settled and changed graphics built anew.</summary>
    internal void Rebuild() => _ = app;

    /// <summary>Draws the canvases that show through this camera, lowest sorting order first.</summary>
    internal void Draw(Camera camera, IPainter painter) => _ = (app, camera, painter);
}
