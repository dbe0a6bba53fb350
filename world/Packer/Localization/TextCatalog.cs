using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Vorn.Packing;

/// <summary>One line of a text source: a key, then the text in Chinese and in English.</summary>
sealed partial record LocalizedText(string Key, string Chinese, string English)
{
    public static LocalizedText Read(Statement statement)
    {
        if (statement.Children.Count > 0) throw statement.Children[0].Error("A text must not be indented.");
        if (statement.Tokens is not [var key, { Text: not "" } chinese, { Text: not "" } english])
        {
            throw statement.Error($"'{statement.Keyword}' needs a Chinese and an English text, each in double quotes, " +
                "and nothing else: the game can't take a third language.");
        }
        return Create(statement, key.Text, chinese.Text, english.Text);
    }

    /// <summary>Errors are reported at the statement's last word.</summary>
    public static LocalizedText Create(Statement at, string key, string chinese, string english)
    {
        if (ContainsChinese(english)) throw at.Error("The English text contains Chinese.", at.Tokens[^1]);
        if (!PlaceholdersOf(chinese).SequenceEqual(PlaceholdersOf(english)))
        {
            throw at.Error("Both languages must have the same placeholders.", at.Tokens[^1]);
        }
        return new LocalizedText(key, chinese, english);
    }

    public static bool ContainsChinese(string text) => text.AsSpan().ContainsAnyInRange('\u4E00', '\u9FFF');

    static IEnumerable<string> PlaceholdersOf(string text) =>
        Placeholder().Matches(text).Select(static match => match.Value).Order(StringComparer.Ordinal);

    [GeneratedRegex(@"%[sd]|\{\d+\}")]
    private static partial Regex Placeholder();
}

/// <summary>The texts of all "x.texts" sources. A key is a name such as "bag.sort", or an id that the game's code uses.</summary>
sealed class TextCatalog
{
    // Above every id that is written by hand.
    const int FirstNamedId = 1_000_000_000;

    readonly SortedDictionary<int, LocalizedText> texts = [];

    public IEnumerable<LocalizedText> All => texts.Values;

    public List<Source> Sources { get; } = [];

    /// <summary>The id by which the game looks the text up. A name is hashed (FNV-1a), so other texts never shift it.</summary>
    public static int IdOf(string key)
    {
        if (int.TryParse(key, NumberStyles.None, CultureInfo.InvariantCulture, out var id)) return id;
        var hash = Encoding.UTF8.GetBytes(key).Aggregate(2166136261, static (sum, next) => (sum ^ next) * 16777619);
        return FirstNamedId + (int)(hash % FirstNamedId);
    }

    public void Add(Source source)
    {
        Sources.Add(source);
        foreach (var statement in Statement.Parse(source)) Add(statement, LocalizedText.Read(statement));
    }

    /// <returns>The text's id.</returns>
    public int Add(Statement at, LocalizedText text) => texts.TryAdd(IdOf(text.Key), text)
        ? IdOf(text.Key)
        : throw at.Error($"The id of '{text.Key}' is already used by '{texts[IdOf(text.Key)].Key}'.");

    /// <summary>Returns the id of an existing text, or 0 for the key "0", which means none.</summary>
    public int Require(string key, int line = 0, int column = 1) => key == "0" || texts.ContainsKey(IdOf(key))
        ? IdOf(key)
        : throw new SourceException($"There is no text '{key}'.", line, column);
}
