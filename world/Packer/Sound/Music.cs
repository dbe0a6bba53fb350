/*
 * Reads a score into parts whose notes have absolute start beats, then renders the parts into one
 * signal and wraps it into a loop. Phrases are stored by name first, and each line of a section
 * copies their notes into a part. The beat total is the start of the section being read, and in
 * the end it gives the length of the loop.
 */
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A looping piece: named phrases, and sections in which instruments play them side by side.</summary>
sealed class Music : Recording
{
    /// <summary>Seconds reserved after the last beat, in which its notes ring out.</summary>
    const float RingOut = Ringing.MaxSeconds + 1;

    readonly Dictionary<string, Melody> phrases = [];
    readonly List<Part> parts = [];
    float beatSeconds = 1;
    int beatsPerBar = 4, beats;

    protected override float Length => beats * beatSeconds;

    protected override void Read(Statement statement, WordReader words)
    {
        switch (statement.Keyword)
        {
            case "tempo": beatSeconds = 60 / words.Number(20, 240); break;
            case "bar": beatsPerBar = words.Integer(1, 12); break;
            case "phrase": ReadPhrase(statement, words); break;
            case "section": ReadSection(statement); break;
            default: throw statement.UnknownKeyword();
        }
    }

    protected override float[] RenderDry(Random random)
    {
        var signal = new float[Signal.Samples(Length + RingOut)];
        var performer = new Performer(Scale, beatSeconds, beatsPerBar, random);
        foreach (var part in parts) performer.Play(part, signal);
        return signal;
    }

    /// <summary>Adds the tail to the beginning, where it would sound in a repeat, so that the loop has no seam.</summary>
    protected override float[] Finish(float[] signal)
    {
        var loop = new float[Signal.Samples(Length)];
        // The remainder wraps a long tail as often as needed: in a loop of 4 seconds, the sound at
        // 9 seconds is added at 1.
        for (var i = 0; i < signal.Length; i++) loop[i % loop.Length] += signal[i];
        return loop;
    }

    protected override byte[] Encode(short[] samples) => WavFormat.WriteCompressed(samples, Signal.Rate);

    void ReadPhrase(Statement statement, WordReader words)
    {
        var melody = new Melody();
        if (!phrases.TryAdd(words.Word(), melody)) throw words.Error("There is a phrase of this name already.");
        foreach (var bar in statement.Children)
        {
            // Bars are checked against the value in force when their phrase is read, so a "bar"
            // statement has to precede the phrases it is meant for. The performer gets the last
            // value for the whole piece.
            if (bar.Tokens.Count != beatsPerBar) throw bar.Error($"This bar has {bar.Tokens.Count} beats, not {beatsPerBar}.");
            for (var beat = bar.Words(); !beat.AtEnd;) melody.ReadBeat(beat);
        }
    }

    void ReadSection(Statement section)
    {
        int? length = null;
        foreach (var line in section.Children)
        {
            var lineBeats = ReadPart(line);
            length ??= lineBeats;
            if (lineBeats != length) throw line.Error($"This part has {lineBeats} beats, but the section's first has {length}.");
        }
        // Added only after the last line, so that all parts of the section start at the same beat.
        // A section without lines takes no time.
        beats += length ?? 0;
    }

    /// <summary>Returns the part's length in beats.</summary>
    int ReadPart(Statement line)
    {
        var instrument = Instrument.Find(line.Keyword) ?? throw line.Error($"There is no instrument '{line.Keyword}'.");
        var (words, notes, length) = (line.Arguments(), new List<Note>(), 0);
        while (words.Peek is not (null or "octave" or "gain"))
        {
            var phrase = words.Reference("earlier phrase", phrases.GetValueOrDefault);
            // With 16 beats before the section and 8 from this line's earlier phrases, a note at
            // 1.5 moves to 25.5.
            foreach (var note in phrase.Notes) notes.Add(note with { Start = beats + length + note.Start });
            length += phrase.Beats;
        }
        // Both options may be missing, but "octave" has to come before "gain", because each is
        // looked for once and then the line must end.
        var octave = words.Accept("octave") ? words.Integer(-2, 2) : 0;
        parts.Add(new Part(instrument, notes, octave, words.Accept("gain") ? words.Number(0.01f, 10) : 1));
        words.ExpectEnd();
        return length;
    }
}
