using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Applies a four-corner colour gradient to a whole text or to each line.</summary>
public sealed class TextEffect : MeshModifier
{
    public GradientType gradientType;
    public Color topLeftColor = Color.White, topRightColor = Color.White;
    public Color bottomLeftColor = Color.Black, bottomRightColor = new(1, 1, 0);

    /// <summary>Characters whose line tops are closer than this count as one line.</summary>
    public float lineThreshold = 1;

    public enum GradientType
    {
        all,
        line,
    }

    public void SetAlpha(float a)
    {
        topLeftColor = topLeftColor.WithAlpha(a);
        topRightColor = topRightColor.WithAlpha(a);
        bottomLeftColor = bottomLeftColor.WithAlpha(a);
        bottomRightColor = bottomRightColor.WithAlpha(a);
    }

    /// <summary>Takes HTML colour strings. A null or invalid string leaves its corner unchanged.</summary>
    internal void SetColors(string? topLeft, string? topRight, string? bottomLeft, string? bottomRight)
    {
        Read(topLeft, ref topLeftColor);
        Read(topRight, ref topRightColor);
        Read(bottomLeft, ref bottomLeftColor);
        Read(bottomRight, ref bottomRightColor);
        MarkVerticesDirty();

        static void Read(string? text, ref Color corner)
        {
            if (HtmlColor.TryParse(text, out var color)) corner = color;
        }
    }

    public bool IsSameLine(float y1, float y2) => MathF.Abs(y1 - y2) < lineThreshold;

    /// <summary>Returns the gradient colour at an offset. Zero width or height selects the left or bottom colours.</summary>
    public Color32 GetLerpColor(float paddingLeft, float paddingBottom, float lineWidth, float lineHeight)
    {
        var up = lineHeight > 0 ? paddingBottom / lineHeight : 0;
        Color32 left = Color.Lerp(bottomLeftColor, topLeftColor, up), right = Color.Lerp(bottomRightColor, topRightColor, up);
        return Color.Lerp(left, right, lineWidth > 0 ? paddingLeft / lineWidth : 0);
    }

    /// <param name="geometry">Four vertices per character, in reading order.</param>
    internal void Paint(Geometry geometry)
    {
        var vertices = geometry.Vertices;
        if (gradientType != GradientType.line || Object.Get<Text>() is not { } text)
        {
            ApplyToRange(vertices);
            return;
        }
        var start = 0;
        for (var i = 4; i <= vertices.Length; i += 4)
        {
            if (i < vertices.Length && IsSameLine(TopOfLine(text, vertices[i..]), TopOfLine(text, vertices[start..]))) continue;
            ApplyToRange(vertices[start..i]);
            start = i;
        }
    }

    protected override void Modify(Geometry geometry) => Paint(geometry);

    /// <summary>Returns the top of a character's line. The character's own top varies from glyph to glyph.</summary>
    static float TopOfLine(Text text, ReadOnlySpan<Vertex> character)
    {
        var middle = (character[0].Position.Y + character[2].Position.Y) / 2 * text.PixelsPerUnit;
        var lines = text.Lines;
        var line = 0;
        while (line + 1 < lines.Length && lines[line + 1].Top > middle) line++;
        return lines[line].Top;
    }

    void ApplyToRange(Span<Vertex> vertices)
    {
        if (vertices.Length == 0) return;
        var (min, max) = (vertices[0].Position, vertices[0].Position);
        foreach (ref var vertex in vertices)
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
        }
        var size = max - min;
        foreach (ref var vertex in vertices)
        {
            var offset = vertex.Position - min;
            vertex = vertex with { Color = GetLerpColor(offset.X, offset.Y, size.X, size.Y) };
        }
    }
}
