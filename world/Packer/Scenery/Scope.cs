using System.Collections.Immutable;
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Vorn.Packing;

/// <summary>What a statement of a procedural source inherits from the groups around it.</summary>
sealed partial record Scope(Random Random)
{
    // From the loosest binding to the tightest.
    const string Operators = "+*~>";

    public Matrix4x4 Transform { get; init; } = Matrix4x4.Identity;

    /// <summary>0 in the first round of the innermost "repeat" and 1 in the last.</summary>
    public float Progress { get; init; }

    public ImmutableDictionary<string, string> Variables { get; init; } = ImmutableDictionary<string, string>.Empty;

    /// <summary>The random numbers depend only on the name, so that editing one piece leaves the others as they are.</summary>
    public static Scope For(string name) => new(new Random(Noise.Seed(name)));

    /// <summary>Returns a copy of the statement in which variables and expressions are replaced by their values.</summary>
    public Statement Resolve(Statement statement, bool withChildren) => statement.Rewrite(ResolveWord, withChildren);

    [GeneratedRegex(@"\$(\w+)")]
    private static partial Regex VariablePattern();

    string ResolveWord(Statement statement, Token token)
    {
        var word = token.Text;
        if (word.Contains('$'))
        {
            word = VariablePattern().Replace(word, match => Variables.GetValueOrDefault(match.Groups[1].Value) ??
                throw statement.Error($"Unknown variable '{match.Value}'.", token)).Replace("--", "");
        }
        // The amounts in a mixed colour are numbers too.
        return word.AsSpan().ContainsAny(Operators) ? string.Join(':', word.Split(':').Select(ResolveNumber)) : word;
    }

    string ResolveNumber(string text) => Evaluate(text)?.ToString("0.#####", CultureInfo.InvariantCulture) ?? text;

    float? Evaluate(ReadOnlySpan<char> text)
    {
        foreach (var symbol in Operators)
        {
            var at = text.IndexOf(symbol);
            if (at < 0) continue;
            if (Evaluate(text[..at]) is not { } left || Evaluate(text[(at + 1)..]) is not { } right) return null;
            return symbol switch
            {
                '+' => left + right,
                '*' => left * right,
                '~' => float.Lerp(left, right, Random.NextSingle()),
                _ => float.Lerp(left, right, Progress),
            };
        }
        return float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;
    }
}
