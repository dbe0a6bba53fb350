namespace Vorn.Engine;

/// <summary>An entry in the canvas draw order: a canvas, or an effect drawn between canvases.</summary>
interface ICanvasLayer
{
    /// <summary>Higher is on top. At equal order, effects are drawn over canvases.</summary>
    int SortingOrder { get; }

    /// <param name="camera">Null stands for the overlay drawn after all cameras.</param>
    bool IsDrawnBy(Camera? camera);

    /// <summary>In pixels from the lower left corner of the screen, whatever the camera's projection.</summary>
    void Draw(IPainter painter);
}
