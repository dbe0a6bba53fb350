namespace Vorn.Engine;

/// <summary>A font at one size and in one style.</summary>
sealed class FontFace(Font font, int size, FontStyle style)
{
    // Typefaces report very different line heights (1.0 to 1.5 times the size). Deriving the metrics from the size alone keeps
    // layouts identical across typefaces; these ratios centre Chinese glyphs in the line.
    const float LineHeightRatio = 1.1f, DescentRatio = 0.2f;

    // Pixels by which a quad extends beyond the glyph's line box, leaving room for outlines. All quads of a line have the same
    // top and bottom, unless a glyph sticks out so far that less than MinMargin would remain.
    const int Margin = 3, MinMargin = 1;

    readonly Glyph?[] latin = new Glyph?[0x180];
    readonly Dictionary<int, Glyph> others = [];

    public int Height { get; } = (int)MathF.Round(size * LineHeightRatio);

    public int Descent { get; } = (int)MathF.Round(size * DescentRatio);

    public int Ascent => Height - Descent;

    public Glyph Find(int codePoint)
    {
        if (codePoint < latin.Length) return latin[codePoint] ??= Create(codePoint);
        if (!others.TryGetValue(codePoint, out var glyph)) others.Add(codePoint, glyph = Create(codePoint));
        return glyph;
    }

    /// <summary>Rasterizes a glyph into the atlas.</summary>
    public GlyphCell Draw(Glyph glyph, int quarter)
    {
        if (glyph.CodePoint == '_') return UnderscoreCell(glyph.Advance + (quarter / 4f));
        var request = new GlyphRequest(glyph.CodePoint, size, style, quarter);
        var shape = glyph.Source.Measure(request);
        var left = Math.Min(-Margin, shape.Left - MinMargin);
        var bottom = Math.Min(-Descent - Margin, shape.Bottom - MinMargin);
        var right = Math.Max((int)MathF.Ceiling(shape.Advance) + Margin, shape.Left + shape.Width + MinMargin);
        var top = Math.Max(Ascent + Margin, shape.Bottom + shape.Height + MinMargin);
        var (width, height) = (right - left, top - bottom);
        if (!font.TryAllocate(width, height, out var x, out var y)) return default;
        font.Draw(glyph.Source, request, shape, x + shape.Left - left, y + shape.Bottom - bottom);
        return new GlyphCell(new Rect(left, bottom, width, height), new Rect(x, y, width, height));
    }

    public void ClearCells()
    {
        foreach (var glyph in latin) glyph?.ClearCells();
        foreach (var glyph in others.Values) glyph.ClearCells();
    }

    /// <summary>The underscore is a fully opaque quad, because callers stretch it to draw underlines.</summary>
    GlyphCell UnderscoreCell(float width)
    {
        var thickness = Math.Max(1, (size + 8) / 16);
        return new GlyphCell(new Rect(0, -(size / 12) - thickness, (int)width, thickness), GlyphAtlas.OpaqueTexel);
    }

    Glyph Create(int codePoint)
    {
        if (Characters.IsInvisible(codePoint)) return Glyph.Nothing;
        var source = font.SourceOf(codePoint);
        if (source == null) return Glyph.Nothing;
        var shape = source.Measure(new GlyphRequest(codePoint, size, style));
        return new Glyph(this, source, codePoint, codePoint == '\t' ? 4 * Find(' ').Advance : shape.Advance);
    }
}
