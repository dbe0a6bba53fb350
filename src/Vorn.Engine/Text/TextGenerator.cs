using System.Numerics;

namespace Vorn.Engine;

/// <param name="Start">Index of the line's first character.</param>
/// <param name="Top">Y of the line's top edge; y runs upwards.</param>
public readonly record struct TextLine(int Start, float Top, float Height);

/// <param name="Position">The character's left edge, at the top of its line.</param>
/// <param name="Width">The advance; 0 for markup.</param>
public readonly record struct TextCharacter(Vector2 Position, float Width);

/// <summary>
/// Generates the vertices of a text. Each character has four (upper left, upper right, lower right, lower left), so character
/// n starts at vertex 4n. Markup, whitespace and truncated characters get degenerate quads, and one extra degenerate quad
/// ends the list.
/// </summary>
/// <remarks>
/// All results are in pixels, relative to the pivot. Vertices are whole pixels apart, so snapping the first one to the pixel
/// grid makes the whole text sharp.
/// </remarks>
public sealed class TextGenerator
{
    /// <summary>The rest of a longer text is ignored: it may come from a peer, and each character takes some 200 bytes.</summary>
    public const int MaxLength = 1 << 14;

    Vertex[] vertices = [];
    TextCharacter[] characters = [];
    TextLine[] lines = [];
    int lineCount, stamp;
    string? text;
    TextSettings settings;
    Vector2 origin;

    public ReadOnlySpan<Vertex> Vertices => text == null ? [] : vertices.AsSpan(0, (text.Length + 1) * 4);

    public ReadOnlySpan<TextLine> Lines => lines.AsSpan(0, lineCount);

    public ReadOnlySpan<TextCharacter> Characters => characters.AsSpan(0, text?.Length ?? 0);

    /// <summary>Number of characters left after truncation.</summary>
    public int VisibleCount { get; private set; }

    /// <summary>The area that the text was laid out in.</summary>
    public Rect Area => Rect.Between(origin, origin + settings.Pixels);

    /// <summary>The texture that the UVs refer to; null before the first layout.</summary>
    public Texture2D? Atlas { get; private set; }

    /// <summary>Returns the text, shortened to <see cref="MaxLength"/>.</summary>
    public static string Clip(string text) => text.Length <= MaxLength ? text : text[..MaxLength];

    /// <summary>Lays out the text. Returns at once if the text, settings and atlas are unchanged.</summary>
    public void Populate(string text, in TextSettings settings)
    {
        text = Clip(text);
        var font = settings.Font;
        if (stamp == font.Stamp && text == this.text && settings == this.settings) return;
        this.text = text;
        this.settings = settings;
        var layout = font.Shared.Layout;
        layout.Arrange(text, settings, settings.MaxLineWidth);
        do
        {
            // Rasterizing a new glyph may replace the atlas and invalidate the UVs written so far.
            stamp = font.Stamp;
            Atlas = font.Atlas;
            BuildVertices(layout);
        }
        while (stamp != font.Stamp);
        font.Shared.NotifyRebuilt();
    }

    /// <summary>Returns the text's width without wrapping.</summary>
    public float PreferredWidth(string text, in TextSettings settings)
    {
        var layout = settings.Font.Shared.Layout;
        layout.Arrange(Clip(text), settings, float.PositiveInfinity);
        return layout.MeasureWidth();
    }

    /// <summary>Returns the text's line count at the extent's width.</summary>
    public int CountLines(string text, in TextSettings settings)
    {
        var layout = settings.Font.Shared.Layout;
        layout.Arrange(Clip(text), settings, settings.MaxLineWidth);
        return layout.Lines.Count;
    }

    /// <summary>Returns the text's height at the extent's width.</summary>
    public float PreferredHeight(string text, in TextSettings settings)
    {
        var layout = settings.Font.Shared.Layout;
        layout.Arrange(Clip(text), settings, settings.MaxLineWidth);
        return layout.MeasureHeight(layout.Lines.Count, settings.LineSpacing);
    }

    /// <summary>X of a character's left edge; for the index past the end, the right edge of the text.</summary>
    internal float LeftOf(int character) =>
        character < Characters.Length ? Characters[character].Position.X : Vertices[^1].Position.X;

    /// <summary>Returns the index of the line that contains a character.</summary>
    internal int LineOf(int character)
    {
        var line = lineCount - 1;
        while (line > 0 && lines[line].Start > character) line--;
        return line;
    }

    void BuildVertices(TextLayout layout)
    {
        var extent = settings.Pixels;
        origin = -settings.Pivot * extent;
        lineCount = CountLinesIn(layout, extent.Y);
        VisibleCount = lineCount < layout.Lines.Count ? layout.Lines[lineCount].Start : text!.Length;
        if (lines.Length < lineCount) lines = new TextLine[lineCount * 2];
        if (characters.Length < text!.Length) characters = new TextCharacter[text.Length * 2];
        if (vertices.Length < (text.Length + 1) * 4) vertices = new Vertex[((text.Length * 2) + 1) * 4];

        // pen and down are pixel offsets from the upper left corner.
        var corner = new Vector2(origin.X, origin.Y + extent.Y);
        var (column, row) = ((int)settings.Anchor % 3, (int)settings.Anchor / 3);
        var down = (int)MathF.Round((extent.Y - layout.MeasureHeight(lineCount, settings.LineSpacing)) * row / 2);
        var pen = 0f;
        for (var i = 0; i < lineCount; i++)
        {
            var line = layout.Lines[i];
            lines[i] = new TextLine(line.Start, corner.Y - down, line.Height);
            pen = MathF.Round((extent.X - line.Width) * column / 2);
            BuildLine(layout, line, corner with { Y = corner.Y - down }, ref pen);
            if (i < lineCount - 1) down += TextLayout.Step(line, settings.LineSpacing);
        }
        var end = new Vector2(corner.X + MathF.Round(pen), corner.Y - down);
        characters.AsSpan(VisibleCount, text.Length - VisibleCount).Fill(new TextCharacter(end, 0));
        vertices.AsSpan(VisibleCount * 4, (text.Length + 1 - VisibleCount) * 4).Fill(PointAt(end));
    }

    int CountLinesIn(TextLayout layout, float maxHeight)
    {
        var height = 0;
        for (var i = 0; i < layout.Lines.Count; i++)
        {
            var line = layout.Lines[i];
            if (settings.Truncate && i > 0 && height + line.Height > maxHeight + TextLayout.Tolerance) return i;
            height += TextLayout.Step(line, settings.LineSpacing);
        }
        return layout.Lines.Count;
    }

    /// <param name="corner">Upper left corner of the line's area.</param>
    /// <param name="pen">Horizontal offset from the corner.</param>
    void BuildLine(TextLayout layout, in Line line, Vector2 corner, ref float pen)
    {
        var texel = new Vector2(1f / Atlas!.Width, 1f / Atlas.Height);
        for (var i = line.Start; i < line.End; i++)
        {
            var glyph = layout.GlyphAt(i);
            characters[i] = new TextCharacter(corner with { X = corner.X + pen }, glyph.Advance);
            var quad = vertices.AsSpan(i * 4, 4);
            if (glyph.Shown)
            {
                var quarters = glyph.Wide ? 4 * (int)MathF.Round(pen) : (int)MathF.Round(pen * 4);
                ref readonly var cell = ref glyph.Cell(quarters & 3);
                var from = new Vector2(corner.X + (quarters >> 2), corner.Y - line.Ascent) + cell.Quad.Min;
                Fill(quad, from, from + cell.Quad.Size, cell.Texels.Min * texel, cell.Texels.Max * texel, layout.ColorAt(i));
            }
            else
            {
                quad.Fill(PointAt(corner with { X = corner.X + MathF.Round(pen) }));
            }
            pen += glyph.Advance;
        }
    }

    static Vertex PointAt(Vector2 position) => new(new Vector3(position, 0), Vector2.Zero, default);

    static void Fill(Span<Vertex> quad, Vector2 min, Vector2 max, Vector2 uvMin, Vector2 uvMax, Color32 color)
    {
        quad[0] = new Vertex(new Vector3(min.X, max.Y, 0), new Vector2(uvMin.X, uvMax.Y), color);
        quad[1] = new Vertex(new Vector3(max, 0), uvMax, color);
        quad[2] = new Vertex(new Vector3(max.X, min.Y, 0), new Vector2(uvMax.X, uvMin.Y), color);
        quad[3] = new Vertex(new Vector3(min, 0), uvMin, color);
    }
}
