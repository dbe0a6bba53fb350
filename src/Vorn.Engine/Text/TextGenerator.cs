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

public readonly record struct TextSettings(Font Font, int Size, Vector2 Extent)
{
    public FontStyle Style { get; init; }
    public Color Color { get; init; } = Color.White;
    public float LineSpacing { get; init; } = 1;
    public TextAnchor Anchor { get; init; }

    /// <summary>As a share of the extent: where the origin of the vertices lies.</summary>
    public Vector2 Pivot { get; init; }

    /// <summary>Lines break where the extent's width ends.</summary>
    public bool Wrap { get; init; } = true;

    /// <summary>Lines below the extent's height are left out.</summary>
    public bool Truncate { get; init; } = true;

    /// <summary>Reads markup such as b, i, size= and color=.</summary>
    public bool Markup { get; init; } = true;
}

/// <param name="Start">Its first character.</param>
/// <param name="Top">Its upper edge; y runs upwards.</param>
public readonly record struct TextLine(int Start, float Top, float Height);

/// <param name="Position">Of its left edge, on the upper edge of its line.</param>
/// <param name="Width">How far it moves the next one; 0 for markup.</param>
public readonly record struct TextCharacter(Vector2 Position, float Width);

/// <summary>
/// Lays out a text. Each character has four vertices (upper left, upper right, lower right, lower left), markup and line
/// breaks too, so those of character n start at 4n; one more undrawn quad ends the list.
/// </summary>
public sealed class TextGenerator
{
    public IReadOnlyList<Vertex> Vertices => throw new NotImplementedException();
    public IReadOnlyList<TextLine> Lines => throw new NotImplementedException();
    public IReadOnlyList<TextCharacter> Characters => throw new NotImplementedException();

    /// <summary>How many characters fit in.</summary>
    public int VisibleCount => throw new NotImplementedException();

    /// <summary>The area that the text was laid out in, relative to the pivot.</summary>
    public Rect Area => throw new NotImplementedException();

    /// <summary>Lays the text out. The same text with the same settings costs nothing.</summary>
    public void Populate(string text, in TextSettings settings) => throw new NotImplementedException(text + settings);

    public float PreferredWidth(string text, in TextSettings settings) => throw new NotImplementedException(text + settings);

    public float PreferredHeight(string text, in TextSettings settings) => throw new NotImplementedException(text + settings);
}
