using System.Numerics;

namespace Vorn.Engine;

/// <summary>Draws text on a canvas.</summary>
public class Text : Graphic
{
    string content = "";
    Font? font;
    int size = 14;
    FontStyle style;
    TextAnchor anchor;
    float lineSpacing = 1, pixelsPerUnit = 1;
    bool wrap = true, truncate = true, markup = true;

    [Saved]
    public string Content { get => content; set => Change(ref content, value ?? ""); }

    /// <summary>Nothing is drawn while this is null.</summary>
    [Saved]
    public Font? Font { get => font; set => Change(ref font, value); }

    /// <summary>Font size, in canvas units.</summary>
    [Saved]
    public int Size { get => size; set => Change(ref size, value); }

    [Saved]
    public FontStyle Style { get => style; set => Change(ref style, value); }

    [Saved]
    public TextAnchor Anchor { get => anchor; set => Change(ref anchor, value); }

    /// <summary>Multiplier of the line height.</summary>
    [Saved]
    public float LineSpacing { get => lineSpacing; set => Change(ref lineSpacing, value); }

    /// <summary>Wraps lines at the node's width; if false, they overflow.</summary>
    [Saved]
    public bool Wrap { get => wrap; set => Change(ref wrap, value); }

    /// <summary>Drops lines that do not fit the node's height; if false, they overflow.</summary>
    [Saved]
    public bool Truncate { get => truncate; set => Change(ref truncate, value); }

    /// <summary>Enables the rich-text tags b, i, size= and color=.</summary>
    [Saved]
    public bool Markup { get => markup; set => Change(ref markup, value); }

    /// <summary>Glyph resolution. Values above 1 keep the text sharp when its node is scaled up.</summary>
    [Saved]
    public float PixelsPerUnit { get => pixelsPerUnit; set => Change(ref pixelsPerUnit, value); }

    /// <summary>Stored for templates only; layout ignores it.</summary>
    [Saved] public bool BestFit { get; set; }

    /// <inheritdoc cref="BestFit"/>
    [Saved] public bool AlignByGeometry { get; set; }

    /// <summary>Suppresses the rebuild on font atlas changes. Set it while laying out the text yourself.</summary>
    public bool IgnoresFont { get; set; }

    /// <summary>Width without wrapping.</summary>
    public float PreferredWidth =>
        font.Exists() ? Layout.PreferredWidth(Shown, SettingsFor(Vector2.Zero)) / pixelsPerUnit : 0;

    /// <summary>Height at the node's current width.</summary>
    public float PreferredHeight =>
        font.Exists() ? Layout.PreferredHeight(Shown, SettingsFor(Transform.Rect!.Size)) / pixelsPerUnit : 0;

    /// <summary>Line count at the node's current width.</summary>
    public int PreferredLines => font.Exists() ? Layout.CountLines(Shown, SettingsFor(Transform.Rect!.Size)) : 0;

    /// <summary>Lines of the last built layout, in pixels from the pivot.</summary>
    public ReadOnlySpan<TextLine> Lines => Layout.Lines;

    public override Texture? MainTexture => Layout.Atlas;

    /// <summary>The last built layout.</summary>
    protected TextGenerator Layout { get; } = new();

    /// <summary>The string that is laid out and drawn.</summary>
    protected virtual string Shown => content;

    /// <inheritdoc cref="TextSettings.Breaks"/>
    protected virtual int[]? Breaks => null;

    /// <summary>Returns the layout settings for an area of the given size. Requires a font.</summary>
    public TextSettings SettingsFor(Vector2 extent) => new(font!, size, extent)
    {
        Style = style,
        Color = Color,
        LineSpacing = lineSpacing,
        Anchor = anchor,
        Pivot = Transform.Rect!.Pivot,
        PixelsPerUnit = pixelsPerUnit,
        Wrap = wrap,
        Truncate = truncate,
        Markup = markup,
        Breaks = Breaks,
    };

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        App.Fonts.Add(this);
        // The atlas may have been replaced while the component was disabled.
        if (Layout.Atlas != null && font.Exists() && Layout.Atlas != font.Atlas) MarkVerticesDirty();
    }

    protected internal override void OnDisabled()
    {
        App.Fonts.Remove(this);
        base.OnDisabled();
    }

    protected override void Populate(Geometry into)
    {
        if (!font.Exists()) return;
        LayOut(into);
        AddCharacters(into, 0, Shown.Length);
    }

    /// <summary>Fills <see cref="Layout"/> and sets the pixel snap point, without adding vertices.</summary>
    protected void LayOut(Geometry into)
    {
        Layout.Populate(Shown, SettingsFor(Transform.Rect!.Size));
        // All vertices are whole pixels apart, so snapping the first one snaps them all.
        into.PixelPoint = Layout.Vertices[0].Position.Xy() / pixelsPerUnit;
    }

    /// <summary>Adds quads for the visible characters in a range of the layout.</summary>
    /// <param name="end">Exclusive. May exceed the layout, which ends at <see cref="TextGenerator.MaxLength"/>.</param>
    protected void AddCharacters(Geometry into, int start, int end)
    {
        var vertices = Layout.Vertices;
        var scale = 1 / pixelsPerUnit;
        end = Math.Min(end, Layout.Characters.Length);
        for (var i = start * 4; i < end * 4; i += 4)
        {
            if (vertices[i].Position.Equals(vertices[i + 2].Position)) continue;
            into.AddQuad(ToUnits(vertices[i]), ToUnits(vertices[i + 1]), ToUnits(vertices[i + 2]), ToUnits(vertices[i + 3]));
        }

        Vertex ToUnits(Vertex vertex) => vertex with { Position = vertex.Position * scale };
    }

    internal void FontChanged(Font changed)
    {
        if (changed == font && !IgnoresFont) MarkVerticesDirty();
    }
}
