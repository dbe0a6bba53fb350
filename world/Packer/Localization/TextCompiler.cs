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

    /// <summary>A literal is a key if it is passed to tr, or if it reads "group.name" and that group has texts.</summary>
    static void CheckScript(Source source, TextCatalog catalog, HashSet<string> groups)
    {
        foreach (var (line, match) in FindAll(source, LuaString()))
        {
            var literal = match.Groups["text"];
            if (LocalizedText.ContainsChinese(literal.Value))
            {
                throw new SourceException("Move this text to a .texts file, in both languages.", line, literal.Index);
            }
            var isKey = KeyName().Match(literal.Value) is { Success: true } name
                && (match.Groups["call"].Success || groups.Contains(name.Groups[1].Value));
            if (isKey) catalog.Require(literal.Value, line, literal.Index);
        }
    }

    static void CheckPanel(Source source, TextCatalog catalog)
    {
        foreach (var (line, match) in FindAll(source, PanelText())) catalog.Require(match.Groups[1].Value, line, match.Index + 1);
    }

    static IEnumerable<(int Line, Match Match)> FindAll(Source source, Regex pattern) =>
        source.Lines.SelectMany((text, index) => pattern.Matches(text).Select(match => (index + 1, match)));

    // Matches comments too, so that quotes inside them are skipped.
    [GeneratedRegex("""--.*|(?<call>\btr\()?(?<quote>["'])(?<text>(\\.|[^\\])*?)\k<quote>""")]
    private static partial Regex LuaString();

    [GeneratedRegex(@"^([a-z_]+)(\.\w+)+$")]
    private static partial Regex KeyName();

    [GeneratedRegex(""" "text": \s* "? ([^",{}\s]+) """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex PanelText();
}
