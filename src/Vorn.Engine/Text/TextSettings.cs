using System.Numerics;

namespace Vorn.Engine;

/// <summary>Where a text lies in its area, row by row from the upper left.</summary>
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

/// <param name="Size">Of the font.</param>
/// <param name="Extent">Of the area that the text is laid out in.</param>
public readonly record struct TextSettings(Font Font, int Size, Vector2 Extent)
{
    public FontStyle Style { get; init; }
    public Color Color { get; init; } = Color.White;

    /// <summary>As a share of the line's height.</summary>
    public float LineSpacing { get; init; } = 1;
    public TextAnchor Anchor { get; init; }

    /// <summary>As a share of the extent: where the origin of the vertices lies.</summary>
    public Vector2 Pivot { get; init; }

    /// <summary>Sizes and extent are given in units; all that comes out of the layout is in pixels.</summary>
    public float PixelsPerUnit { get; init; } = 1;

    /// <summary>Lines break where the extent's width ends.</summary>
    public bool Wrap { get; init; } = true;

    /// <summary>Leaves out lines that the extent's height does not hold, except the first. Off, they run out of bounds.</summary>
    public bool Truncate { get; init; } = true;

    /// <summary>Reads markup such as b, i, size= and color=.</summary>
    public bool Markup { get; init; } = true;

    /// <summary>
    /// Characters before which a line may break even within a word, in rising order: pictures in a text are placeholders that
    /// look like one.
    /// </summary>
    public int[]? Breaks { get; init; }

    internal Vector2 Pixels => Extent * PixelsPerUnit;

    /// <summary>The greatest width of a line, in pixels.</summary>
    internal float Room => Wrap ? Pixels.X : float.PositiveInfinity;
}
