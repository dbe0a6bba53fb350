namespace Vorn.Engine;

/// <summary>What takes a place among the canvases: they themselves, and the effects that lie between them.</summary>
interface ICanvasLayer
{
    /// <summary>Higher ones lie on top. Effects lie on the canvases of the same order.</summary>
    int SortingOrder { get; }

    /// <param name="camera">Null stands for what lies on the pictures of all cameras.</param>
    bool ShowsThrough(Camera? camera);

    /// <summary>In pixels from the lower left corner of the screen, whatever the camera's projection.</summary>
    void Draw(IPainter painter);
}
