using System.Text.RegularExpressions;

namespace Vorn.Packing;

/// <summary>A string literal of a script.</summary>
/// <param name="Function">The function whose first argument it is, such as "require" or "self:attach"; else "".</param>
/// <param name="IsWhole">False if something is appended to the string.</param>
readonly partial record struct ScriptString(string Text, int Line, int Column, string Function, bool IsWhole)
{
    public static IEnumerable<ScriptString> FindAll(Source script)
    {
        var code = script.Text;
        foreach (Match match in Pattern().Matches(code))
        {
            if (match.Groups["text"] is not { Success: true } text) continue;
            var before = code.AsSpan(0, text.Index);
            yield return new ScriptString(
                text.Value, before.Count('\n') + 1, text.Index - before.LastIndexOf('\n') - 1, match.Groups["function"].Value,
                IsWhole: !match.Groups["appended"].Success);
        }
    }

    public SourceException Error(string text) => new(text, Line, Column);

    // Matches comments and long strings too, so that quotes inside them are skipped.
    [GeneratedRegex("""
        (--)?\[(?<level>=*)\[[\s\S]*?\]\k<level>\]
        | --.*
        | ((?<![\w.:])(?<function>(?>[\w.:]+))\s*\(?\s*)? (?<quote>["']) (?<text>(\\.|[^\\\n])*?) \k<quote> (?<appended>\s*\.\.)?
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Pattern();
}
