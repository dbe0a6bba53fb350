using System.Numerics;

namespace Vorn.Engine;

/// <summary>Solid rectangles over an input field's label: caret, selection and IME underline.</summary>
/// <remarks>The Add methods require that the viewport has laid out the label.</remarks>
sealed class InputMarks : Graphic
{
    readonly List<(Rect Area, Color32 Color)> areas = [];
    Text label = null!;
    InputViewport viewport = null!;

    // The label's pixel snap point, so that both snap together.
    Vector2 pixelPoint;

    /// <summary>Creates the marks on a child object that is stretched over the label.</summary>
    public static InputMarks Create(Text label, InputViewport viewport)
    {
        var child = label.Object.World.Create("Marks", label.Transform);
        child.Layer = label.Object.Layer;
        var rect = child.Transform.MakeRect();
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.Pivot = label.Transform.Rect!.Pivot;
        rect.Position = Vector2.Zero;
        rect.SizeDelta = Vector2.Zero;

        var marks = child.Add<InputMarks>();
        marks.label = label;
        marks.viewport = viewport;
        return marks;
    }

    public void Clear()
    {
        if (areas.Count == 0) return;
        areas.Clear();
        MarkVerticesDirty();
    }

    /// <summary>Highlights the visible part of a range of the whole text.</summary>
    /// <param name="thickness">Underline thickness; 0 highlights the full line height.</param>
    public void AddRange(int from, int to, Color32 color, float thickness = 0)
    {
        var layout = viewport.Layout;
        var lines = layout.Lines;
        for (var i = 0; i < lines.Length; i++)
        {
            var end = i + 1 < lines.Length ? lines[i + 1].Start : layout.Characters.Length;
            var (first, last) = (Math.Max(from - viewport.Start, lines[i].Start), Math.Min(to - viewport.Start, end) - 1);
            if (first > last) continue;
            var (left, right) = (viewport.Layout.LeftOf(first), viewport.Layout.LeftOf(last) + layout.Characters[last].Width);
            Add(left, lines[i].Top - lines[i].Height, right - left, thickness > 0 ? thickness : lines[i].Height, color);
        }
    }

    /// <param name="index">Relative to the label's text.</param>
    public void AddCaret(int index)
    {
        if (index < 0 || index > viewport.Layout.Characters.Length) return;
        var line = viewport.Layout.Lines[viewport.Layout.LineOf(index)];
        Add(viewport.Layout.LeftOf(index), line.Top - line.Height, Math.Max(1, line.Height / 16), line.Height, label.Color);
    }

    protected override void Populate(Geometry into)
    {
        into.PixelPoint = pixelPoint;
        foreach (var (area, color) in areas) into.AddQuad(area, default, color);
    }

    void Add(float x, float y, float width, float height, Color32 color)
    {
        // Snap relative to the text's first vertex, as the glyphs do, so that marks and glyphs stay aligned.
        var (scale, corner) = (1 / label.PixelsPerUnit, viewport.Layout.Vertices[0].Position.Xy());
        var snapped = corner + Vector2.Round(new Vector2(x, y) - corner);
        var size = Vector2.Max(Vector2.One, Vector2.Round(new Vector2(width, height)));
        pixelPoint = corner * scale;
        areas.Add((Rect.Between(snapped * scale, (snapped + size) * scale), color));
        MarkVerticesDirty();
    }
}
