using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the words of a statement from left to right. Errors carry the line and column of the word.</summary>
sealed class WordReader(Statement statement, int start)
{
    int next = start;

    public bool AtEnd => next >= statement.Tokens.Count;

    /// <summary>The next word, without consuming it; null at the end.</summary>
    public string? Peek => AtEnd ? null : statement.Tokens[next].Text;

    public bool AtNumber => TryParse(Peek, out _);

    public string Word() => Take("a name");

    /// <summary>Consumes the next word if it is this one.</summary>
    public bool Accept(string word)
    {
        if (Peek != word) return false;
        next++;
        return true;
    }

    public void Expect(string word)
    {
        if (!Accept(word)) throw Error($"Expected '{word}' after this.");
    }

    /// <summary>Reads a name and returns the definition that has it.</summary>
    /// <param name="what">For the error, such as "sprite".</param>
    public T Reference<T>(string what, Func<string, T?> find) where T : class
    {
        var name = Word();
        return find(name) ?? throw Error($"There is no {what} '{name}'.");
    }

    public float Number()
    {
        var word = Take("a number");
        return TryParse(word, out var number) ? number : throw Error($"Expected a number, found '{word}'.");
    }

    public float Number(float min, float max)
    {
        var number = Number();
        return number >= min && number <= max ? number : throw Error($"Expected {min} to {max}, found {number}.");
    }

    public float Positive() => Number() is > 0 and var number ? number : throw Error("Expected a number above 0.");

    public float NumberOr(float fallback) => AtNumber ? Number() : fallback;

    /// <summary>Reads an optional "LABEL NUMBER".</summary>
    public float NumberAfter(string label, float fallback = 0) => Accept(label) ? Number() : fallback;

    public int Integer(int min = int.MinValue, int max = int.MaxValue)
    {
        var word = Take("a whole number");
        if (!int.TryParse(word, CultureInfo.InvariantCulture, out var number))
        {
            throw Error($"Expected a whole number, found '{word}'.");
        }
        return number >= min && number <= max ? number : throw Error($"Expected {min} to {max}, found {number}.");
    }

    public Vector2 Vector2() => new(Number(), Number());

    public Vector3 Vector3() => new(Number(), Number(), Number());

    public Color Color(Palette palette)
    {
        var word = Take("a colour");
        return palette.Find(word) ?? throw Error($"Unknown colour '{word}'.");
    }

    /// <summary>Reads the name of an enum member; case and hyphens are ignored.</summary>
    public T Choice<T>() where T : struct, Enum
    {
        var word = Take("a name");
        foreach (var choice in Enum.GetValues<T>())
        {
            if (choice.ToString().Equals(word.Replace("-", ""), StringComparison.OrdinalIgnoreCase)) return choice;
        }
        throw Error($"Expected one of {string.Join(", ", Enum.GetNames<T>()).ToLowerInvariant()}, found '{word}'.");
    }

    public void ExpectEnd()
    {
        if (!AtEnd) throw statement.Error($"Unexpected '{Peek}'.", statement.Tokens[next]);
    }

    /// <summary>An error at the word that was read last.</summary>
    public SourceException Error(string text) => statement.Error(text, statement.Tokens[Math.Max(next - 1, 0)]);

    /// <summary>For the word that was read last.</summary>
    public SourceException UnknownOption() => Error($"Unknown option '{statement.Tokens[next - 1].Text}'.");

    static bool TryParse(string? word, out float number) =>
        float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);

    string Take(string expected) => AtEnd ? throw Error($"Expected {expected} after this.") : statement.Tokens[next++].Text;
}
