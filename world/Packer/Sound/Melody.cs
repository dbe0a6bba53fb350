/*
 * Turns words of numbered notation into notes timed in beats from the melody's start. The words
 * have to reach ReadBeat in playing order, since the running beat count places each new note and a
 * hold lengthens the latest one, even across words.
 */
using System.Text.RegularExpressions;

namespace Vorn.Packing;

[Flags]
enum Ornaments { None = 0, Vibrato = 1, Slide = 2, Tremolo = 4 }

/// <param name="Step">Counts the five notes of the scale upwards from the key note; 5 is its octave.</param>
/// <param name="Start">In beats, like the length.</param>
readonly record struct Note(int Step, float Start, float Length, Ornaments Ornaments);

/// <summary>Notes in numbered notation. Each word is one beat, which its notes, rests and holds share equally.</summary>
sealed partial class Melody
{
    const string Degrees = "12356";
    const int MaxOctaves = 2;

    /// <summary>
    /// True at the start, so that a hold before the first note is ignored instead of reaching into
    /// an empty list.
    /// </summary>
    bool isResting = true;

    public List<Note> Notes { get; } = [];

    public int Beats { get; private set; }

    public void ReadBeat(WordReader words)
    {
        var word = words.Word();
        var symbols = SymbolPattern().Matches(word);
        // Matching skips characters that fit no symbol, so the lengths add up to the word's only
        // if nothing was left out.
        if (word.Length == 0 || symbols.Sum(static symbol => symbol.Length) != word.Length)
        {
            throw words.Error($"Expected the notes 1 2 3 5 6, '0' or '-', found '{word}'.");
        }
        // "1-35" has four symbols of 0.25 beats each, which gives one note of 0.5 and two of 0.25.
        var length = 1f / symbols.Count;
        foreach (var (index, symbol) in symbols.Index())
        {
            if (symbol.Value == "0") isResting = true;
            else if (symbol.Value != "-") Add(symbol.Value, Beats + (index * length), length, words);
            else if (!isResting) Notes[^1] = Notes[^1] with { Length = Notes[^1].Length + length };
        }
        Beats++;
    }

    [GeneratedRegex(@"[-0]|\^?[12356][',]*[~*]?")]
    private static partial Regex SymbolPattern();

    void Add(string symbol, float start, float length, WordReader words)
    {
        var octave = symbol.AsSpan().Count('\'') - symbol.AsSpan().Count(',');
        if (Math.Abs(octave) > MaxOctaves) throw words.Error($"A note may be at most {MaxOctaves} octaves from the key note.");
        // An octave mark moves the step by five, so "6," becomes 4 - 5 = -1, just below the key
        // note.
        var step = Degrees.IndexOf(symbol.TrimStart('^')[0]) + (octave * Degrees.Length);
        var ornaments = If('~', Ornaments.Vibrato) | If('^', Ornaments.Slide) | If('*', Ornaments.Tremolo);
        Notes.Add(new Note(step, start, length, ornaments));
        isResting = false;

        Ornaments If(char mark, Ornaments ornament) => symbol.Contains(mark) ? ornament : Ornaments.None;
    }
}
