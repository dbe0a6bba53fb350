using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Colours a text by four corners, over all of it or over each line.</summary>
public sealed class TextEffect : MeshModifier
{
    public GradientType gradientType;
    public Color topLeftColor = Color.White, topRightColor = Color.White;
    public Color bottomLeftColor = Color.Black, bottomRightColor = new(1, 1, 0);

    /// <summary>How far apart the tops of two lines are at least.</summary>
    public float lineThreshold = 1;

    public enum GradientType
    {
        all,
        line,
    }

    public void SetAlpha(float a)
    {
        (topLeftColor, topRightColor) = (topLeftColor.WithAlpha(a), topRightColor.WithAlpha(a));
        (bottomLeftColor, bottomRightColor) = (bottomLeftColor.WithAlpha(a), bottomRightColor.WithAlpha(a));
    }

    /// <summary>Takes colours as in web pages. What is none leaves its corner as it is.</summary>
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

    /// <summary>The colour at a place in an area. One without a width or height has its left or lower colours.</summary>
    public Color32 GetLerpColor(float paddingLeft, float paddingBottom, float lineWidth, float lineHeight)
    {
        var up = lineHeight > 0 ? paddingBottom / lineHeight : 0;
        Color32 left = Color.Lerp(bottomLeftColor, topLeftColor, up), right = Color.Lerp(bottomRightColor, topRightColor, up);
        return Color.Lerp(left, right, lineWidth > 0 ? paddingLeft / lineWidth : 0);
    }

    /// <param name="geometry">Four vertices a character, in the order in which these are read.</param>
    internal void Paint(Geometry geometry)
    {
        var vertices = geometry.Vertices;
        if (gradientType != GradientType.line || Object.Get<Text>() is not { } text)
        {
            PaintPart(vertices);
            return;
        }
        var start = 0;
        for (var i = 4; i <= vertices.Length; i += 4)
        {
            if (i < vertices.Length && IsSameLine(TopOfLine(text, vertices[i..]), TopOfLine(text, vertices[start..]))) continue;
            PaintPart(vertices[start..i]);
            start = i;
        }
    }

    protected override void Modify(Geometry geometry) => Paint(geometry);

    /// <summary>Of the line in which a character stands. Its own top won't do: characters differ.</summary>
    static float TopOfLine(Text text, ReadOnlySpan<Vertex> character)
    {
        var middle = (character[0].Position.Y + character[2].Position.Y) / 2 * text.PixelsPerUnit;
        var lines = text.Lines;
        var line = 0;
        while (line + 1 < lines.Length && lines[line + 1].Top > middle) line++;
        return lines[line].Top;
    }

    void PaintPart(Span<Vertex> vertices)
    {
        if (vertices.Length == 0) return;
        var (min, max) = (vertices[0].Position, vertices[0].Position);
        foreach (ref var vertex in vertices) (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
        var size = max - min;
        foreach (ref var vertex in vertices)
        {
            var place = vertex.Position - min;
            vertex = vertex with { Color = GetLerpColor(place.X, place.Y, size.X, size.Y) };
        }
    }
}
