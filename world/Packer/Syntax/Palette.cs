using System.Globalization;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// The named colours of palette.gpl. A source writes a colour as a name ("light-jade"), as "#rrggbb" or "#rrggbbaa", or as a
/// mix of two ("jade:ink:.4" is jade with 40% ink), which can be mixed again ("jade:ink:.4:paper:.1").
/// </summary>
sealed class Palette
{
    public const string Kind = "gpl";

    readonly Dictionary<string, Color> colors = [];

    /// <param name="source">Null gives a palette without names.</param>
    public Palette(Source? source)
    {
        if (source == null) return;
        foreach (var line in source.Lines)
        {
            // "168 203 183<tab>Light jade: what it is used for"
            var words = line.Split(':')[0].Split([' ', '\t'], StringSplitOptions.RemoveEmptyEntries);
            if (words.Length < 4 || !words[..3].All(static word => byte.TryParse(word, out _))) continue;
            var channels = Array.ConvertAll(words[..3], byte.Parse);
            colors[string.Join('-', words[3..]).ToLowerInvariant()] = new Color32(channels[0], channels[1], channels[2]);
        }
    }

    public Color this[string text] => Find(text) ?? throw new SourceException($"Unknown colour '{text}'.");

    public Color? Find(string text) => text.Split(':') switch
    {
        [var name] when colors.TryGetValue(name, out var named) => named,
        [['#', ..] hex] when HtmlColor.TryParse(hex, out var parsed) => parsed,
        [.. var first, var second, var amount] when Find(string.Join(':', first)) is { } from && Find(second) is { } to &&
            float.TryParse(amount, CultureInfo.InvariantCulture, out var fraction) => Color.Lerp(from, to, fraction),
        _ => null,
    };
}
