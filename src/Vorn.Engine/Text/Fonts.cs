namespace Vorn.Engine;

/// <summary>What all fonts share: the machine's typefaces, the texts to keep up to date, and room to lay out in.</summary>
sealed class Fonts(App app, ITypefaces typefaces)
{
    readonly List<IGlyphSource> standIns = [];
    readonly HashSet<int> missing = [];
    readonly HashSet<Text> texts = [];
    readonly List<Font> moved = [];
    IGlyphSource? typeface;

    public event Action<Font>? Rebuilt;

    public Font BuiltIn => field ??= new Font(null) { Name = "built-in" };

    public TextLayout Layout { get; } = new();

    public IGlyphSource Boxes { get; } = new BoxTypefaces();

    public int Frame => app.Clock.Frame;

    public IGlyphSource Default => typeface ??= FindDefault();

    public void Warn(string text) => app.Log.Warning(text);

    public void Add(Text text) => texts.Add(text);

    public void Remove(Text text) => texts.Remove(text);

    public IGlyphSource Open(Font font, byte[]? file)
    {
        if (file == null) return Default;
        if (typefaces.Read(file) is { } read) return read;
        app.Log.Error($"Font '{font.Name}' is no typeface ({file.Length} bytes); the built-in one stands in.");
        return Default;
    }

    /// <summary>A typeface of the machine that has the character.</summary>
    public IGlyphSource? FindFor(int codePoint)
    {
        if (Default.Has(codePoint)) return Default;
        foreach (var known in standIns)
        {
            if (known.Has(codePoint)) return known;
        }
        if (missing.Contains(codePoint)) return null;
        var found = typefaces.FindFor(codePoint);
        if (found != null) standIns.Add(found);
        else missing.Add(codePoint);
        return found;
    }

    public void RebuildTexts(Font font)
    {
        // Building one anew may run code that shows or hides others.
        foreach (var text in texts.ToArray()) text.FontChanged(font);
    }

    /// <summary>A font's glyphs have left a texture. It is still drawn in this frame.</summary>
    public void Note(Font font, Texture2D old)
    {
        app.Post(old.Destroy);
        if (!moved.Contains(font)) moved.Add(font);
    }

    /// <summary>Tells of all that was noted. Those who hear it may lay out texts, so nobody else must be doing so.</summary>
    public void TellMoves()
    {
        while (moved.Count > 0)
        {
            var font = moved[^1];
            moved.RemoveAt(moved.Count - 1);
            RebuildTexts(font);
            app.Guard(() => Rebuilt?.Invoke(font));
        }
    }

    IGlyphSource FindDefault()
    {
        const string Advice = "Installing the package fonts-noto-cjk helps.";
        var found = typefaces.Default;
        if (found == null) app.Log.Error($"This machine has no typeface: texts show boxes. {Advice}");
        else if (!found.Has('中')) app.Log.Warning($"No typeface of this machine has Chinese: it shows as boxes. {Advice}");
        return found ?? Boxes;
    }
}
