namespace Vorn.Engine;

/// <summary>The style of a run of characters between two markup tags.</summary>
readonly record struct RunStyle(FontFace Face, FontStyle Style, int Size, Color32 Color);

/// <summary>A line after line breaking.</summary>
/// <param name="End">Index at which the next line starts.</param>
/// <param name="Width">Excludes the trailing spaces at which the line was wrapped.</param>
readonly record struct Line(int Start, int End, float Width, int Ascent, int Height);

/// <summary>
/// Resolves a text's glyphs and breaks it into lines. Results last until the next call, so all texts share one instance.
/// </summary>
sealed class TextLayout
{
    /// <summary>In pixels. Absorbs rounding errors when a measured size is passed back in as the extent.</summary>
    public const float Tolerance = 0.05f;

    readonly Markup markup = new();
    readonly List<RunStyle> styles = [], styleStack = [];
    readonly List<Line> lines = [];
    Glyph[] glyphs = new Glyph[256];
    int[] styleIndices = new int[256];
    int[] breaks = [];
    int length;

    public List<Line> Lines => lines;

    public Glyph GlyphAt(int character) => glyphs[character];

    public Color32 ColorAt(int character) => styles[styleIndices[character]].Color;

    /// <param name="maxWidth">Maximum line width, in pixels.</param>
    public void Arrange(string text, in TextSettings settings, float maxWidth)
    {
        Read(text, settings);
        lines.Clear();
        var start = 0;
        do
        {
            lines.Add(FindLine(text, start, maxWidth));
            start = lines[^1].End;
        }
        while (start < length);
        if (length > 0 && text[^1] == '\n') lines.Add(MakeLine(length, length, 0));
    }

    /// <summary>The width of the widest line.</summary>
    public float MeasureWidth()
    {
        var width = 0f;
        foreach (var line in lines) width = Math.Max(width, line.Width);
        return width;
    }

    /// <summary>Returns the total height of the first <paramref name="count"/> lines, in whole pixels.</summary>
    public int MeasureHeight(int count, float spacing)
    {
        var height = 0;
        for (var i = 0; i < count; i++) height += i == count - 1 ? lines[i].Height : Step(lines[i], spacing);
        return height;
    }

    /// <summary>Distance from the top of a line to the top of the next.</summary>
    public static int Step(in Line line, float spacing) => (int)MathF.Round(line.Height * spacing);

    void Read(string text, in TextSettings settings)
    {
        length = text.Length;
        breaks = settings.Breaks ?? [];
        if (glyphs.Length < length)
        {
            glyphs = new Glyph[length * 2];
            styleIndices = new int[length * 2];
        }
        styles.Clear();
        styleStack.Clear();
        var size = (int)MathF.Round(settings.Size * settings.PixelsPerUnit);
        styles.Add(new RunStyle(settings.Font.Face(size, settings.Style), settings.Style, size, settings.Color));
        var at = 0;
        if (settings.Markup && text.Contains('<'))
        {
            markup.Read(text);
            foreach (var tag in markup.Tags)
            {
                Find(text, at, tag.Start);
                glyphs.AsSpan(tag.Start, tag.End - tag.Start).Fill(Glyph.Nothing);
                styleIndices.AsSpan(tag.Start, tag.End - tag.Start).Fill(styles.Count - 1);
                Apply(tag, settings);
                at = tag.End;
            }
        }
        Find(text, at, length);
    }

    void Find(string text, int start, int end)
    {
        var face = styles[^1].Face;
        for (var i = start; i < end; i++)
        {
            var character = text[i];
            glyphs[i] = !char.IsSurrogate(character) ? face.Find(character)
                : Characters.IsLowHalfOfPair(text, i) ? Glyph.Nothing
                : face.Find(Characters.CodePointAt(text, i));
        }
        styleIndices.AsSpan(start, end - start).Fill(styles.Count - 1);
    }

    void Apply(in Tag tag, in TextSettings settings)
    {
        if (!tag.Opens)
        {
            styles.Add(styleStack[^1]);
            styleStack.RemoveAt(styleStack.Count - 1);
            return;
        }
        var style = styles[^1];
        styleStack.Add(style);
        style = tag.Kind switch
        {
            TagKind.Bold => style with { Style = style.Style | FontStyle.Bold },
            TagKind.Italic => style with { Style = style.Style | FontStyle.Italic },
            TagKind.Size => style with { Size = (int)MathF.Round(tag.Size * settings.PixelsPerUnit) },
            // Multiply by the text's alpha so that coloured runs fade with it.
            _ => style with { Color = Tint(tag.Color, settings.Color.A) },
        };
        styles.Add(style with { Face = settings.Font.Face(style.Size, style.Style) });
    }

    static Color32 Tint(Color color, float alpha) => color.WithAlpha(color.A * alpha);

    Line FindLine(string text, int start, float maxWidth)
    {
        float pen = 0, ink = 0, inkAtBreak = 0;
        // The last break opportunity, and the last visible character (-1 before the first).
        var (next, last) = (start, -1);
        for (var i = start; i < length; i++)
        {
            var glyph = glyphs[i];
            if (glyph.Advance == 0)
            {
                if (text[i] == '\n') return MakeLine(start, i + 1, pen);
                continue;
            }
            if (text[i] is ' ' or '\t')
            {
                // Trailing spaces may overflow the line.
                pen += glyph.Advance;
                next = i + 1;
                inkAtBreak = ink;
                continue;
            }
            if (last >= 0 && MayBreak(text, last, i))
            {
                next = i;
                inkAtBreak = ink;
            }
            if (last >= 0 && pen + glyph.Advance > maxWidth + Tolerance)
            {
                return next > start ? MakeLine(start, next, inkAtBreak) : MakeLine(start, i, ink);
            }
            last = i;
            ink = pen += glyph.Advance;
        }
        return MakeLine(start, length, pen);
    }

    bool MayBreak(string text, int before, int after) =>
        (glyphs[before].Wide || glyphs[after].Wide || (breaks.Length > 0 && Array.BinarySearch(breaks, after) >= 0))
        && Characters.PunctuationAllowsBreak(text[before], text[after]);

    Line MakeLine(int start, int end, float width)
    {
        // An empty line, which can only be the last, takes the height of the final style.
        var current = start < end ? styleIndices[start] : styles.Count - 1;
        var (ascent, descent) = (styles[current].Face.Ascent, styles[current].Face.Descent);
        for (var i = start; i < end; i++)
        {
            if (styleIndices[i] == current) continue;
            current = styleIndices[i];
            var face = styles[current].Face;
            ascent = Math.Max(ascent, face.Ascent);
            descent = Math.Max(descent, face.Descent);
        }
        return new Line(start, end, width, ascent, ascent + descent);
    }
}
