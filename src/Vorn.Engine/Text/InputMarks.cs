using System.Numerics;

namespace Vorn.Engine;

/// <summary>Solid rectangles over an input field's text: caret, selection and IME underline.</summary>
sealed class InputMarks : Graphic
{
    readonly List<(Rect Area, Color32 Color)> areas = [];
    Vector2 pixelPoint;

    public void Clear()
    {
        if (areas.Count == 0) return;
        areas.Clear();
        MarkVerticesDirty();
    }

    /// <param name="pixelPoint">The label's pixel snap point, so that both snap together.</param>
    public void Add(Rect area, Color32 color, Vector2 pixelPoint)
    {
        this.pixelPoint = pixelPoint;
        areas.Add((area, color));
        MarkVerticesDirty();
    }

    protected override void Populate(Geometry into)
    {
        into.PixelPoint = pixelPoint;
        foreach (var (area, color) in areas) into.AddQuad(area, default, color);
    }
}
