using System.Numerics;

namespace Vorn.Engine;

/// <summary>How a control's text looks, and the box behind it. A plain one shows white text and no box.</summary>
public sealed record GuiStyle
{
    /// <summary>Null for the built-in typeface.</summary>
    public Font? Font { get; set; }

    /// <summary>In pixels.</summary>
    public int Size { get; set; } = 20;
    public Color Color { get; set; } = Color.White;
    public TextAnchor Anchor { get; set; }
    public bool Bold { get; set; }

    /// <summary>As a share of the line's height.</summary>
    public float LineSpacing { get; set; } = 1;

    /// <summary>Breaks lines at the control's width. Text that doesn't fit is shown beyond the edges all the same.</summary>
    public bool Wrap { get; set; }

    /// <summary>The inside of the box.</summary>
    public Color Fill { get; set; } = Color.Clear;

    /// <summary>The box's edge, one pixel wide.</summary>
    public Color Edge { get; set; } = Color.Clear;

    /// <summary>Of the box's corners, in pixels.</summary>
    public int Radius { get; set; }

    /// <summary>Between the box's sides and the text.</summary>
    public Vector2 Padding { get; set; }

    internal Font UsedFont => Font ?? Font.BuiltIn;

    // Colours are put on when the text is drawn, so that a text that fades isn't laid out anew.
    internal TextSettings For(Vector2 extent) => new(UsedFont, Size, extent)
    {
        Anchor = Anchor,
        Style = Bold ? FontStyle.Bold : FontStyle.Normal,
        LineSpacing = LineSpacing,
        Pivot = Vector2.UnitY,
        Wrap = Wrap,
        Truncate = false,
        Markup = false,
    };
}

/// <summary>The looks that controls have unless they are given another one.</summary>
public sealed class GuiStyles
{
    static readonly Color Ink = new(0.89f, 0.91f, 0.94f);
    static readonly Color Line = new(0.27f, 0.32f, 0.38f);

    public GuiStyle Label { get; } = new() { Color = Ink };

    public GuiStyle Button { get; } = new()
    {
        Color = Ink, Anchor = TextAnchor.MiddleCenter, Padding = new(10, 5),
        Fill = new Color(0.17f, 0.20f, 0.25f), Edge = Line, Radius = 5,
    };

    public GuiStyle TextField { get; } = new()
    {
        Color = Ink, Anchor = TextAnchor.MiddleLeft, Padding = new(8, 5),
        Fill = new Color(0.06f, 0.07f, 0.09f), Edge = Line, Radius = 5,
    };

    /// <summary>Behind a group of controls.</summary>
    public GuiStyle Panel { get; } = new()
    {
        Color = Ink, Fill = new Color(0.10f, 0.12f, 0.15f, 0.96f), Edge = Line, Radius = 8,
    };

    /// <summary>Marks what is switched on, pressed or typed into.</summary>
    public Color Accent { get; set; } = new(0.36f, 0.62f, 0.86f);
}
