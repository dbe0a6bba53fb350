namespace Vorn.Packing;

/// <summary>What one instrument plays in a section. The notes' beats count from the start of the piece.</summary>
sealed record Part(Instrument Instrument, List<Note> Notes, int Octave, float Gain);

/// <summary>Plays parts as a musician would: with accents on the bar, and with slightly varying timing and touch.</summary>
sealed class Performer(Scale scale, float beatSeconds, int beatsPerBar, Random random)
{
    /// <summary>In seconds.</summary>
    const float TimingSpread = 0.018f, TremoloPeriod = 0.095f, DampingTime = 0.025f;

    const float TouchSpread = 0.12f, TremoloLevel = 0.5f;

    /// <summary>How many differently struck samples are rendered of each ringing note.</summary>
    const int Takes = 2;

    // Rendering each note anew takes several times as long.
    readonly Dictionary<(Instrument, PlayedNote, int Take), float[]> takes = [];

    public void Play(Part part, float[] signal)
    {
        var strokes = part.Notes.SelectMany(note => Strokes(note, part)).ToList();
        foreach (var (index, (note, start, level)) in strokes.Index())
        {
            if (part.Instrument is not Ringing)
            {
                Signal.Mix(signal, start, part.Instrument.Play(note, random), level * part.Gain);
                continue;
            }
            // A string rings on until it is plucked again.
            var take = Take(part.Instrument, note);
            var next = strokes.FindIndex(index + 1, stroke => stroke.Note.Pitch == note.Pitch);
            var length = next < 0 ? take.Length : Signal.Samples(Math.Max(strokes[next].Start - start, 0) + DampingTime);
            var damped = take[..Math.Min(length, take.Length)];
            Signal.FadeOut(damped, Signal.Samples(DampingTime));
            Signal.Mix(signal, start, damped, level * part.Gain);
        }
    }

    IEnumerable<(PlayedNote Note, float Start, float Level)> Strokes(Note note, Part part)
    {
        var played = scale.Resolve(note, part.Octave, note.Length * beatSeconds);
        var start = (note.Start * beatSeconds) + (random.NextSingle() * TimingSpread);
        var accent = note.Start % beatsPerBar == 0 ? 1 : note.Start % 1 == 0 ? 0.86f : 0.72f;
        yield return (played, start, accent * Touch());
        if (!note.Ornaments.HasFlag(Ornaments.Tremolo)) yield break;
        for (var time = TremoloPeriod; time < played.Seconds - TremoloPeriod; time += TremoloPeriod * Touch())
        {
            var fade = 1 - (0.5f * time / played.Seconds);
            yield return (played with { StartPitch = played.Pitch }, start + time, TremoloLevel * fade * Touch());
        }
    }

    float Touch() => 1 + (TouchSpread * random.Signed());

    float[] Take(Instrument instrument, PlayedNote note)
    {
        var key = (instrument, note with { Seconds = 0 }, random.Next(Takes));
        return takes.TryGetValue(key, out var take) ? take : takes[key] = instrument.Play(note, random);
    }
}
