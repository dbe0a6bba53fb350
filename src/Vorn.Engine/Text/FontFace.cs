namespace Vorn.Engine;

/// <summary>A font at one size and in one style.</summary>
sealed class FontFace(Font font, int size, FontStyle style)
{
    // Typefaces claim very different heights for the same letters (1.0 to 1.5 of their size). Lines here depend on the size
    // alone, so that a panel looks the same with any of them; Chinese stands in the middle of its line.
    const float LineShare = 1.1f, DescentShare = 0.18f;

    // How far a quad reaches beyond the glyph's place on the line, so that outlines have room. All quads of a line end at the
    // same height unless a letter reaches so far out that less than the least margin would be left.
    const int Margin = 3, LeastMargin = 1;

    readonly Glyph?[] latin = new Glyph?[0x180];
    readonly Dictionary<int, Glyph> others = [];

    public int Height { get; } = (int)MathF.Round(size * LineShare);

    public int Descent { get; } = (int)MathF.Round(size * DescentShare);

    public int Ascent => Height - Descent;

    public Glyph Find(int codePoint)
    {
        if (codePoint < latin.Length) return latin[codePoint] ??= Create(codePoint);
        if (!others.TryGetValue(codePoint, out var glyph)) others.Add(codePoint, glyph = Create(codePoint));
        return glyph;
    }

    /// <summary>Draws a glyph into the atlas.</summary>
    public GlyphCell Draw(Glyph glyph, int quarter)
    {
        if (glyph.CodePoint == '_') return Bar(glyph.Advance + (quarter / 4f));
        var request = new GlyphRequest(glyph.CodePoint, size, style, quarter);
        var shape = glyph.Source.Measure(request);
        var left = Math.Min(-Margin, shape.Left - LeastMargin);
        var bottom = Math.Min(-Descent - Margin, shape.Bottom - LeastMargin);
        var right = Math.Max((int)MathF.Ceiling(shape.Advance) + Margin, shape.Left + shape.Width + LeastMargin);
        var top = Math.Max(Ascent + Margin, shape.Bottom + shape.Height + LeastMargin);
        var (width, height) = (right - left, top - bottom);
        if (!font.TryPlace(width, height, out var x, out var y)) return default;
        font.Draw(glyph.Source, request, shape, x + shape.Left - left, y + shape.Bottom - bottom);
        return new GlyphCell(new Rect(left, bottom, width, height), new Rect(x, y, width, height));
    }

    public void ForgetCells()
    {
        foreach (var glyph in latin) glyph?.ForgetCells();
        foreach (var glyph in others.Values) glyph.ForgetCells();
    }

    /// <summary>The underscore: others stretch its quad into lines below a text, so all of it is covered.</summary>
    GlyphCell Bar(float width)
    {
        var thickness = Math.Max(1, (size + 8) / 16);
        return new GlyphCell(new Rect(0, -(size / 12) - thickness, (int)width, thickness), GlyphAtlas.Full);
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
