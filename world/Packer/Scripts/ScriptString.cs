using System.Text.RegularExpressions;

namespace Vorn.Packing;

/// <summary>A string literal of a script.</summary>
/// <param name="Function">The function whose first argument it is, such as "require" or "self:attach"; else "".</param>
/// <param name="IsListItem">True for an element of a table that has no key.</param>
/// <param name="IsWhole">False if something is appended to the string.</param>
readonly partial record struct ScriptString(string Text, int Line, int Column, string Function, bool IsListItem, bool IsWhole)
{
    public static IEnumerable<ScriptString> FindAll(Source script)
    {
        var code = script.Text;
        var openBrackets = new Stack<string>();
        foreach (Match match in Pattern().Matches(code))
        {
            if (match.Groups["open"] is { Success: true } bracket) openBrackets.Push(bracket.Value);
            if (match.Groups["close"].Success) openBrackets.TryPop(out _);
            if (match.Groups["text"] is not { Success: true } text) continue;
            var before = code.AsSpan(0, text.Index);
            var function = match.Groups["function"].Value;
            var isInTable = openBrackets.TryPeek(out var innermost) && innermost == "{";
            yield return new ScriptString(
                text.Value, before.Count('\n') + 1, text.Index - before.LastIndexOf('\n') - 1, function,
                IsListItem: isInTable && function == "" && !match.Groups["key"].Success,
                IsWhole: !match.Groups["appended"].Success);
        }
    }

    public SourceException Error(string text) => new(text, Line, Column);

    // Matches comments and long strings too, so that quotes inside them are skipped.
    [GeneratedRegex("""
        (--)?\[(?<level>=*)\[[\s\S]*?\]\k<level>\]
        | --.*
        | ((?<![\w.:])(?<function>(?>[\w.:]+))\s*(?<open>\()?\s* | (?<key>=)\s*)?
          (?<quote>["']) (?<text>(\\.|[^\\\n])*?) \k<quote> (?<appended>\s*\.\.)?
        | (?<open>[({\[])
        | (?<close>[)}\]])
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Pattern();
}
