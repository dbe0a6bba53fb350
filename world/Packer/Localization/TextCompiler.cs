using System.Text.RegularExpressions;

namespace Vorn.Packing;

/// <summary>
/// Compiles "x.texts" into the script that holds all texts, and "x.tips" into a built-in tips file per language. Refuses
/// scripts and panels that use a missing text, and scripts that contain Chinese outside the catalog.
/// </summary>
sealed partial class TextCompiler : ISourceCompiler
{
    const string TextsKind = "texts", TipsKind = "tips";

    public IReadOnlyList<string> Kinds => [TextsKind, TipsKind];

    public void Compile(SourceSet sources)
    {
        var (catalog, earlierProblems) = (sources.Texts, sources.Problems.Count);
        sources.ForEach(TipsKind, source => EmitTips(sources, source));
        sources.ForEach(TextsKind, catalog.Add);
        if (catalog.Sources.Count == 0 || sources.Problems.Count > earlierProblems) return;
        var groups = catalog.All.Select(static text => text.Key.Split('.')[0]).ToHashSet();
        sources.ForEach("lua", source => CheckScript(source, catalog, groups));
        sources.ForEach("panel.json", source => CheckPanel(source, catalog));
        sources.EmitText("lua/text_data.lua", catalog.Sources[0], () => ToScript(catalog));
    }

    /// <summary>English is the base file; the engine prefers the one in the folder of the device's language.</summary>
    static void EmitTips(SourceSet sources, Source source)
    {
        var tips = Statement.Parse(source).ConvertAll(LocalizedText.Read);
        Emit($"{source.Id}.txt", static tip => tip.English);
        Emit($"Chinese/{source.Id}.txt", static tip => tip.Chinese);

        void Emit(string path, Func<LocalizedText, string> select) =>
            sources.EmitText(path, source, () => string.Join('\n', tips.Select(tip => select(tip).Replace(@"\n", "#n"))));
    }

    /// <summary>Each text is stored under its id, for the game, and under its name, for scripts.</summary>
    static string ToScript(TextCatalog catalog)
    {
        var lines = catalog.All.Select(static text =>
            $"add({TextCatalog.IdOf(text.Key)}, {Quote(text.Key)}, {Quote(text.Chinese)}, {Quote(text.English)})");
        return $$"""
            local texts = {}
            local function add(id, name, zh, en)
              texts[id] = { id = id, zh = zh, en = en }
              texts[name] = texts[id]
            end
            {{string.Join('\n', lines)}}
            return texts
            """;

        // "\n" is the only escape of a text source, and Lua shares it.
        static string Quote(string text) => $"\"{text.Replace(@"\", @"\\").Replace(@"\\n", @"\n").Replace("\"", "\\\"")}\"";
    }

    /// <summary>A whole literal is a key if it is passed to tr, or if it reads "group.name" and that group has texts.</summary>
    static void CheckScript(Source source, TextCatalog catalog, HashSet<string> groups)
    {
        foreach (var literal in ScriptString.FindAll(source))
        {
            if (LocalizedText.ContainsChinese(literal.Text))
            {
                throw literal.Error("Move this text to a .texts file, in both languages.");
            }
            var isKey = literal.IsWhole && KeyName().Match(literal.Text) is { Success: true } name
                && (literal.Function == "tr" || groups.Contains(name.Groups[1].Value));
            if (isKey) catalog.Require(literal.Text, literal.Line, literal.Column);
        }
    }

    static void CheckPanel(Source source, TextCatalog catalog)
    {
        foreach (var (index, line) in source.Lines.Index())
        {
            foreach (Match text in PanelText().Matches(line)) catalog.Require(text.Groups[1].Value, index + 1, text.Index + 1);
        }
    }

    [GeneratedRegex(@"^([a-z_]+)(\.\w+)+$")]
    private static partial Regex KeyName();

    [GeneratedRegex(""" "text": \s* "? ([^",{}\s]+) """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex PanelText();
}
