namespace Vorn.Packing;

/// <summary>A note as an instrument plays it.</summary>
/// <param name="Pitch">In Hz.</param>
/// <param name="StartPitch">Differs from the pitch if the note slides up to it.</param>
readonly record struct PlayedNote(float Pitch, float StartPitch, float Seconds, bool HasVibrato);

/// <summary>The major pentatonic scale on a key note, in equal temperament.</summary>
/// <param name="KeyNote">In semitones above A4.</param>
readonly record struct Scale(int KeyNote)
{
    const int Steps = 5, Octave = 12;
    const float A4 = 440;

    /// <summary>The note names of the fourth octave, by semitone.</summary>
    const string Names = "C D EF G A B";

    /// <summary>D4.</summary>
    public static Scale Default => new(-7);

    static ReadOnlySpan<int> Semitones => [0, 2, 4, 7, 9];

    public static Scale Read(WordReader words)
    {
        var name = words.Word();
        var index = name is [not ' ' and var letter] ? Names.IndexOf(letter) : -1;
        return index >= 0 ? new Scale(index - Names.IndexOf('A')) : throw words.Error($"Expected a key A to G, found '{name}'.");
    }

    public PlayedNote Resolve(Note note, int octave, float seconds)
    {
        var step = note.Step + (octave * Steps);
        var from = note.Ornaments.HasFlag(Ornaments.Slide) ? step - 1 : step;
        return new PlayedNote(PitchOf(step), PitchOf(from), seconds, note.Ornaments.HasFlag(Ornaments.Vibrato));
    }

    float PitchOf(int step)
    {
        var octave = (int)MathF.Floor((float)step / Steps);
        return A4 * MathF.Pow(2, octave + ((float)(KeyNote + Semitones[step - (octave * Steps)]) / Octave));
    }
}
