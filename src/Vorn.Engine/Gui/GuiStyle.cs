using System.Numerics;

namespace Vorn.Engine;

/// <summary>Appearance of a control's text and background box. The default is white text with no box.</summary>
public sealed record GuiStyle
{
    /// <summary>Null for the built-in typeface.</summary>
    public Font? Font { get; set; }

    /// <summary>In pixels.</summary>
    public int Size { get; set; } = 20;
    public Color Color { get; set; } = Color.White;
    public TextAnchor Anchor { get; set; }
    public bool Bold { get; set; }

    /// <summary>Multiplier of the line height.</summary>
    public float LineSpacing { get; set; } = 1;

    /// <summary>Wraps lines at the control's width. Text that does not fit overflows and is not clipped.</summary>
    public bool Wrap { get; set; }

    /// <summary>Background colour of the box.</summary>
    public Color Fill { get; set; } = Color.Clear;

    /// <summary>Colour of the box's one-pixel border.</summary>
    public Color Edge { get; set; } = Color.Clear;

    /// <summary>Corner radius of the box, in pixels.</summary>
    public int Radius { get; set; }

    /// <summary>Pixels between the box's sides and the text.</summary>
    public Vector2 Padding { get; set; }

    internal Font UsedFont => Font ?? Font.BuiltIn;

    // Colour is left out and applied when drawing, so that fading a text does not repeat its layout.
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

/// <summary>Default styles of the controls.</summary>
public sealed class GuiStyles
{
    static readonly Color TextColor = new(0.89f, 0.91f, 0.94f);
    static readonly Color BorderColor = new(0.27f, 0.32f, 0.38f);

    public GuiStyle Label { get; } = new() { Color = TextColor };

    public GuiStyle Button { get; } = new()
    {
        Color = TextColor,
        Anchor = TextAnchor.MiddleCenter,
        Padding = new(10, 5),
        Fill = new Color(0.17f, 0.20f, 0.25f),
        Edge = BorderColor,
        Radius = 5,
    };

    public GuiStyle TextField { get; } = new()
    {
        Color = TextColor,
        Anchor = TextAnchor.MiddleLeft,
        Padding = new(8, 5),
        Fill = new Color(0.06f, 0.07f, 0.09f),
        Edge = BorderColor,
        Radius = 5,
    };

    /// <summary>Background for a group of controls.</summary>
    public GuiStyle Panel { get; } = new()
    {
        Color = TextColor,
        Fill = new Color(0.10f, 0.12f, 0.15f, 0.96f),
        Edge = BorderColor,
        Radius = 8,
    };

    /// <summary>Highlight colour of checked, pressed and focused controls.</summary>
    public Color Accent { get; set; } = new(0.36f, 0.62f, 0.86f);
}
