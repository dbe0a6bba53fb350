namespace Vorn.Engine;

/// <summary>How characters look from one tag of the markup to the next.</summary>
readonly record struct Look(FontFace Face, FontStyle Style, int Size, Color32 Color);

/// <summary>A line as it was broken.</summary>
/// <param name="End">Where the next one starts.</param>
/// <param name="Width">Without the blanks at which it was broken.</param>
readonly record struct Line(int Start, int End, float Width, int Ascent, int Height);

/// <summary>
/// Finds the glyphs of a text and breaks it into lines. It holds what one call needs, so one serves all texts of an app.
/// </summary>
sealed class TextLayout
{
    /// <summary>Sizes that were measured and set again come back with small errors.</summary>
    public const float Tolerance = 0.05f;

    readonly Markup markup = new();
    readonly List<Look> looks = [], outer = [];
    readonly List<Line> lines = [];
    Glyph[] glyphs = new Glyph[256];
    int[] lookOf = new int[256];
    int[] breaks = [];
    int length;

    public List<Line> Lines => lines;

    public Glyph GlyphAt(int character) => glyphs[character];

    public Color32 ColorAt(int character) => looks[lookOf[character]].Color;

    /// <param name="room">The greatest width of a line, in pixels.</param>
    public void Arrange(string text, in TextSettings settings, float room)
    {
        Read(text, settings);
        lines.Clear();
        var start = 0;
        do
        {
            lines.Add(FindLine(text, start, room));
            start = lines[^1].End;
        }
        while (start < length);
        if (length > 0 && text[^1] == '\n') lines.Add(Close(length, length, 0));
    }

    /// <summary>The width of the widest line.</summary>
    public float MeasureWidth()
    {
        var width = 0f;
        foreach (var line in lines) width = Math.Max(width, line.Width);
        return width;
    }

    /// <summary>The height of the first lines together, in whole pixels.</summary>
    public int MeasureHeight(int count, float spacing)
    {
        var height = 0;
        for (var i = 0; i < count; i++) height += i == count - 1 ? lines[i].Height : Step(lines[i], spacing);
        return height;
    }

    /// <summary>From the top of a line to that of the next.</summary>
    public static int Step(in Line line, float spacing) => (int)MathF.Round(line.Height * spacing);

    void Read(string text, in TextSettings settings)
    {
        length = text.Length;
        breaks = settings.Breaks ?? [];
        if (glyphs.Length < length) (glyphs, lookOf) = (new Glyph[length * 2], new int[length * 2]);
        looks.Clear();
        outer.Clear();
        var size = (int)MathF.Round(settings.Size * settings.PixelsPerUnit);
        looks.Add(new Look(settings.Font.Face(size, settings.Style), settings.Style, size, settings.Color));
        var at = 0;
        if (settings.Markup && text.Contains('<'))
        {
            markup.Read(text);
            foreach (var tag in markup.Tags)
            {
                Find(text, at, tag.Start);
                glyphs.AsSpan(tag.Start, tag.End - tag.Start).Fill(Glyph.Nothing);
                lookOf.AsSpan(tag.Start, tag.End - tag.Start).Fill(looks.Count - 1);
                Apply(tag, settings);
                at = tag.End;
            }
        }
        Find(text, at, length);
    }

    void Find(string text, int start, int end)
    {
        var face = looks[^1].Face;
        for (var i = start; i < end; i++)
        {
            var character = text[i];
            glyphs[i] = !char.IsSurrogate(character) ? face.Find(character)
                : Characters.IsSecondHalf(text, i) ? Glyph.Nothing
                : face.Find(Characters.CodePointAt(text, i));
        }
        lookOf.AsSpan(start, end - start).Fill(looks.Count - 1);
    }

    void Apply(in Tag tag, in TextSettings settings)
    {
        if (!tag.Opens)
        {
            looks.Add(outer[^1]);
            outer.RemoveAt(outer.Count - 1);
            return;
        }
        var look = looks[^1];
        outer.Add(look);
        look = tag.Kind switch
        {
            TagKind.Bold => look with { Style = look.Style | FontStyle.Bold },
            TagKind.Italic => look with { Style = look.Style | FontStyle.Italic },
            TagKind.Size => look with { Size = (int)MathF.Round(tag.Size * settings.PixelsPerUnit) },
            // A text that fades out takes its coloured parts along.
            _ => look with { Color = Tint(tag.Color, settings.Color.A) },
        };
        looks.Add(look with { Face = settings.Font.Face(look.Size, look.Style) });
    }

    static Color32 Tint(Color color, float alpha) => color.WithAlpha(color.A * alpha);

    Line FindLine(string text, int start, float room)
    {
        float pen = 0, ink = 0, inkAtBreak = 0;
        var next = start;
        Glyph? last = null;
        for (var i = start; i < length; i++)
        {
            var glyph = glyphs[i];
            if (glyph.Advance == 0)
            {
                if (text[i] == '\n') return Close(start, i + 1, pen);
                continue;
            }
            if (text[i] is ' ' or '\t')
            {
                // Blanks at the end of a line hang over its edge.
                pen += glyph.Advance;
                (next, inkAtBreak) = (i + 1, ink);
                continue;
            }
            if (last != null && (glyph.Wide || last.Wide || MayBreak(i))) (next, inkAtBreak) = (i, ink);
            if (last != null && pen + glyph.Advance > room + Tolerance)
            {
                return next > start ? Close(start, next, inkAtBreak) : Close(start, i, ink);
            }
            last = glyph;
            ink = pen += glyph.Advance;
        }
        return Close(start, length, pen);
    }

    bool MayBreak(int character) => breaks.Length > 0 && Array.BinarySearch(breaks, character) >= 0;

    Line Close(int start, int end, float width)
    {
        // An empty line, which can only be the last, is as high as what stands before it.
        var seen = start < end ? lookOf[start] : looks.Count - 1;
        var (ascent, descent) = (looks[seen].Face.Ascent, looks[seen].Face.Descent);
        for (var i = start; i < end; i++)
        {
            if (lookOf[i] == seen) continue;
            seen = lookOf[i];
            var face = looks[seen].Face;
            (ascent, descent) = (Math.Max(ascent, face.Ascent), Math.Max(descent, face.Descent));
        }
        return new Line(start, end, width, ascent, ascent + descent);
    }
}
