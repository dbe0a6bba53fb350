using System.Numerics;

namespace Vorn.Engine;

/// <summary>A text on a canvas.</summary>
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

    /// <summary>Without one nothing is shown.</summary>
    [Saved]
    public Font? Font { get => font; set => Change(ref font, value); }

    /// <summary>Of the font, in units.</summary>
    [Saved]
    public int Size { get => size; set => Change(ref size, value); }

    [Saved]
    public FontStyle Style { get => style; set => Change(ref style, value); }

    [Saved]
    public TextAnchor Anchor { get => anchor; set => Change(ref anchor, value); }

    /// <summary>As a share of the line's height.</summary>
    [Saved]
    public float LineSpacing { get => lineSpacing; set => Change(ref lineSpacing, value); }

    /// <summary>Lines break where the node's width ends; off, they run beyond it.</summary>
    [Saved]
    public bool Wrap { get => wrap; set => Change(ref wrap, value); }

    /// <summary>Lines that the node's height does not hold are left out; off, they run beyond it.</summary>
    [Saved]
    public bool Truncate { get => truncate; set => Change(ref truncate, value); }

    /// <summary>Reads markup such as b, i, size= and color=.</summary>
    [Saved]
    public bool Markup { get => markup; set => Change(ref markup, value); }

    /// <summary>How finely glyphs are drawn: more than 1 keeps a text sharp whose node is enlarged.</summary>
    [Saved]
    public float PixelsPerUnit { get => pixelsPerUnit; set => Change(ref pixelsPerUnit, value); }

    /// <summary>Stored for templates; texts keep their size.</summary>
    [Saved] public bool BestFit { get; set; }

    /// <inheritdoc cref="BestFit"/>
    [Saved] public bool AlignByGeometry { get; set; }

    /// <summary>It isn't built anew when the glyphs of its font move: for those who are laying it out.</summary>
    public bool IgnoresFont { get; set; }

    /// <summary>On one line, if it has no line breaks.</summary>
    public float PreferredWidth =>
        font.Exists() ? Layout.PreferredWidth(Shown, SettingsFor(Vector2.Zero)) / pixelsPerUnit : 0;

    /// <summary>In the node's present width.</summary>
    public float PreferredHeight =>
        font.Exists() ? Layout.PreferredHeight(Shown, SettingsFor(Transform.Rect!.Size)) / pixelsPerUnit : 0;

    /// <summary>How many lines it takes in the node's present width.</summary>
    public int PreferredLines => font.Exists() ? Layout.CountLines(Shown, SettingsFor(Transform.Rect!.Size)) : 0;

    /// <summary>As it was last shown, in pixels from the pivot.</summary>
    public ReadOnlySpan<TextLine> Lines => Layout.Lines;

    public override Texture? MainTexture => Layout.Atlas;

    /// <summary>Holds the text as it was last shown.</summary>
    protected TextGenerator Layout { get; } = new();

    /// <summary>What is laid out and drawn.</summary>
    protected virtual string Shown => content;

    /// <inheritdoc cref="TextSettings.Breaks"/>
    protected virtual int[]? Breaks => null;

    /// <summary>How this text is laid out in an area of some size. It needs a font.</summary>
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
        // Glyphs may have moved meanwhile.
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

    /// <summary>Fills <see cref="Layout"/>, and adds nothing yet.</summary>
    protected void LayOut(Geometry into)
    {
        Layout.Populate(Shown, SettingsFor(Transform.Rect!.Size));
        // All others are whole pixels apart from it.
        into.PixelPoint = Layout.Vertices[0].Position.Xy() / pixelsPerUnit;
    }

    /// <summary>Adds those characters of the layout that show anything.</summary>
    /// <param name="end">Behind the last of them.</param>
    protected void AddCharacters(Geometry into, int start, int end)
    {
        var vertices = Layout.Vertices;
        var scale = 1 / pixelsPerUnit;
        for (var i = start * 4; i < end * 4; i += 4)
        {
            if (vertices[i].Position.Equals(vertices[i + 2].Position)) continue;
            into.AddQuad(Place(vertices[i]), Place(vertices[i + 1]), Place(vertices[i + 2]), Place(vertices[i + 3]));
        }

        Vertex Place(Vertex vertex) => vertex with { Position = vertex.Position * scale };
    }

    internal void FontChanged(Font changed)
    {
        if (changed == font && !IgnoresFont) MarkVerticesDirty();
    }
}
