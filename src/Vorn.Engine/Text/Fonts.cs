namespace Vorn.Engine;

/// <summary>State shared by all fonts: system typefaces, the enabled Text components, and a scratch layout.</summary>
sealed class Fonts(App app, ITypefaces typefaces)
{
    readonly List<IGlyphSource> fallbacks = [];
    readonly HashSet<int> missing = [];
    readonly HashSet<Text> texts = [];
    readonly List<Font> pendingRebuilds = [];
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
        app.Log.Error($"Font '{font.Name}' is not a valid font file ({file.Length} bytes); using the built-in font.");
        return Default;
    }

    /// <summary>Returns a system typeface that has the character, or null.</summary>
    public IGlyphSource? FindFor(int codePoint)
    {
        if (Default.Has(codePoint)) return Default;
        foreach (var known in fallbacks)
        {
            if (known.Has(codePoint)) return known;
        }
        if (missing.Contains(codePoint)) return null;
        var found = typefaces.FindFor(codePoint);
        if (found != null) fallbacks.Add(found);
        else missing.Add(codePoint);
        return found;
    }

    public void RebuildTexts(Font font)
    {
        // Iterate over a copy: a rebuild may run code that enables or disables other texts.
        foreach (var text in texts.ToArray()) text.FontChanged(font);
    }

    /// <summary>Records that a font's atlas was replaced. The old texture survives until this frame has been drawn.</summary>
    public void OnAtlasReplaced(Font font, Texture2D old)
    {
        app.Post(old.Destroy);
        if (!pendingRebuilds.Contains(font)) pendingRebuilds.Add(font);
    }

    /// <summary>Notifies listeners of replaced atlases. They may lay out text, so never call this during a layout.</summary>
    public void NotifyRebuilt()
    {
        while (pendingRebuilds.Count > 0)
        {
            var font = pendingRebuilds[^1];
            pendingRebuilds.RemoveAt(pendingRebuilds.Count - 1);
            RebuildTexts(font);
            app.Guard(() => Rebuilt?.Invoke(font));
        }
    }

    IGlyphSource FindDefault()
    {
        const string Advice = "Installing the package fonts-noto-cjk helps.";
        var found = typefaces.Default;
        if (found == null) app.Log.Error($"No font is installed, so text shows as boxes. {Advice}");
        else if (!found.Has('中')) app.Log.Warning($"No Chinese font is installed, so Chinese shows as boxes. {Advice}");
        return found ?? Boxes;
    }
}
