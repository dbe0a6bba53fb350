using System.Text.RegularExpressions;

namespace Vorn.Packing;

/// <summary>One word of a text source. The column counts from 1.</summary>
readonly record struct Token(string Text, int Column);

/// <summary>
/// The syntax that all text sources share: a statement is a line of words, and the lines indented below it are its children.
/// "|" separates several statements on one line, "//" starts a comment, and double quotes keep blanks inside a word.
/// </summary>
sealed partial class Statement(Source source, int line, Token[] tokens)
{
    readonly List<Statement> children = [];

    public Source Source => source;

    public int Line => line;

    public IReadOnlyList<Token> Tokens => tokens;

    public string Keyword => tokens[0].Text;

    public IReadOnlyList<Statement> Children => children;

    /// <summary>Returns the unindented statements of a source.</summary>
    public static List<Statement> Parse(Source source)
    {
        var roots = new List<Statement>();
        var open = new Stack<(int Indent, Statement Statement)>();
        foreach (var (index, text) in source.Lines.Index())
        {
            var statements = SplitLine(source, index + 1, text);
            if (statements.Count == 0) continue;
            var indent = text.Length - text.TrimStart().Length;
            while (open.Count > 0 && open.Peek().Indent >= indent) open.Pop();
            (open.Count > 0 ? open.Peek().Statement.children : roots).AddRange(statements);
            open.Push((indent, statements[^1]));
        }
        return roots;
    }

    /// <summary>Reads the words after the keyword.</summary>
    public WordReader Arguments() => new(this, start: 1);

    /// <summary>Reads all words, for rows that have no keyword.</summary>
    public WordReader Words() => new(this, start: 0);

    /// <summary>Returns a copy with each word replaced. Errors in the copy are reported at the original's positions.</summary>
    public Statement Rewrite(Func<Statement, Token, string> replace, bool withChildren)
    {
        var copy = new Statement(source, line, Array.ConvertAll(tokens, token => token with { Text = replace(this, token) }));
        if (withChildren) copy.children.AddRange(children.Select(child => child.Rewrite(replace, withChildren)));
        return copy;
    }

    public SourceException Error(string text) => Error(text, tokens[0]);

    public SourceException Error(string text, Token at) => new(text, line, at.Column) { Path = source.Origin };

    public SourceException UnknownKeyword() => Error($"Unknown statement '{Keyword}'.");

    [GeneratedRegex("""//.*|"[^"]*"|\||[^\s|]+""")]
    private static partial Regex WordPattern();

    static List<Statement> SplitLine(Source source, int line, string text)
    {
        var statements = new List<Statement>();
        var tokens = new List<Token>();
        foreach (Match word in WordPattern().Matches(text))
        {
            if (word.Value.StartsWith("//", StringComparison.Ordinal)) break;
            if (word.Value == "|") EndStatement();
            else tokens.Add(new Token(word.Value.Trim('"'), word.Index + 1));
        }
        EndStatement();
        return statements;

        void EndStatement()
        {
            if (tokens.Count > 0) statements.Add(new Statement(source, line, [.. tokens]));
            tokens.Clear();
        }
    }
}
