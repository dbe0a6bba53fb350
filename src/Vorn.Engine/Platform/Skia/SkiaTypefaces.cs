using SkiaSharp;

namespace Vorn.Engine.Platform.Skia;

/// <summary>The operating system's typefaces.</summary>
public sealed class SkiaTypefaces : ITypefaces
{
    // The first looks brushed, like the world's images. Without this list, the system may return a typeface with Japanese glyph
    // shapes for Chinese characters.
    static readonly string[] Preferred =
    [
        "LXGW WenKai", "Noto Sans CJK SC", "Source Han Sans SC", "Noto Sans SC",
        "Microsoft YaHei", "PingFang SC", "WenQuanYi Micro Hei", "SimHei",
    ];

    static readonly string[] Languages = ["zh-Hans"];

    readonly Lazy<IGlyphSource?> defaultSource;

    public SkiaTypefaces() => defaultSource = new Lazy<IGlyphSource?>(FindDefault);

    public IGlyphSource? Default => defaultSource.Value;

    // Enumerating the system fonts takes several frames' time, so it is deferred until the first text.
    static SKFontManager Manager => SKFontManager.Default;

    public IGlyphSource? Read(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        return SKTypeface.FromData(data) is { } typeface ? new SkiaGlyphs(typeface, bold: null) : null;
    }

    public IGlyphSource? FindFor(int codePoint) => Wrap(Manager.MatchCharacter(null, SKFontStyle.Normal, Languages, codePoint));

    SkiaGlyphs? FindDefault()
    {
        foreach (var family in Preferred)
        {
            if (Manager.MatchFamily(family) is { } typeface) return Wrap(typeface);
        }
        return Wrap(Manager.MatchCharacter(null, SKFontStyle.Normal, Languages, '中') ?? Manager.MatchFamily(null));
    }

    SkiaGlyphs? Wrap(SKTypeface? typeface)
    {
        if (typeface == null) return null;
        var bold = Manager.MatchFamily(typeface.FamilyName, SKFontStyle.Bold);
        return new SkiaGlyphs(typeface, bold?.IsBold == true ? bold : null);
    }
}
