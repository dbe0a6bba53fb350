using System.Numerics;

namespace Vorn.Engine;

/// <summary>Alignment of a text in its area. Layout relies on the row-major order of the values.</summary>
public enum TextAnchor
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
}

/// <param name="Size">Font size.</param>
/// <param name="Extent">Size of the area that the text is laid out in.</param>
public readonly record struct TextSettings(Font Font, int Size, Vector2 Extent)
{
    public FontStyle Style { get; init; }
    public Color Color { get; init; } = Color.White;

    /// <summary>Multiplier of the line height.</summary>
    public float LineSpacing { get; init; } = 1;
    public TextAnchor Anchor { get; init; }

    /// <summary>Origin of the vertices, as a fraction of the extent.</summary>
    public Vector2 Pivot { get; init; }

    /// <summary>Size and extent are in units; all layout results are in pixels.</summary>
    public float PixelsPerUnit { get; init; } = 1;

    /// <summary>Wraps lines at the extent's width.</summary>
    public bool Wrap { get; init; } = true;

    /// <summary>Drops lines, other than the first, that do not fit the extent's height; if false, they overflow.</summary>
    public bool Truncate { get; init; } = true;

    /// <summary>Enables the rich-text tags b, i, size= and color=.</summary>
    public bool Markup { get; init; } = true;

    /// <summary>
    /// Ascending indices before which a line may break even inside a word. Needed for inline images, whose placeholder
    /// characters would otherwise count as one word.
    /// </summary>
    public int[]? Breaks { get; init; }

    internal Vector2 Pixels => Extent * PixelsPerUnit;

    /// <summary>Maximum line width, in pixels.</summary>
    internal float MaxLineWidth => Wrap ? Pixels.X : float.PositiveInfinity;
}
