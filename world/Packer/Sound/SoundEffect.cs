using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A short sound: the sum of its layers, each a sweep of noise or tone, or notes on an instrument.</summary>
sealed class SoundEffect : Recording
{
    /// <summary>The tail is cut where it stays below this fraction of the peak (-54 dB).</summary>
    const float Inaudible = 0.002f;

    /// <summary>The game skips a sound that is over before it could start, so even a tap must outlast a slow frame.</summary>
    const float MinSeconds = 0.3f;

    const float MaxSeconds = 10, EndFade = 0.02f;

    readonly List<Layer> layers = [];

    protected override float Length => layers.Count == 0 ? 0 : layers.Max(static layer => layer.Start + layer.Seconds);

    protected override void Read(Statement statement, WordReader words)
    {
        if (statement.Keyword is "noise" or "tone") ReadSweep(words, isNoise: statement.Keyword == "noise");
        else ReadNotes(words, Instrument.Find(statement.Keyword) ?? throw statement.UnknownKeyword());
    }

    protected override float[] RenderDry(Random random)
    {
        var signal = new float[Signal.Samples(Math.Max(Length, MinSeconds))];
        foreach (var layer in layers)
        {
            var part = layer.Render(random);
            Signal.Mix(signal, layer.Start, part, layer.Gain / Signal.Peak(part));
        }
        return signal;
    }

    protected override float[] Finish(float[] signal)
    {
        var threshold = Signal.Peak(signal) * Inaudible;
        var audible = Array.FindLastIndex(signal, sample => Math.Abs(sample) > threshold) + 1;
        Array.Resize(ref signal, Math.Max(audible, Signal.Samples(MinSeconds)));
        Signal.FadeOut(signal, Signal.Samples(EndFade));
        return signal;
    }

    /// <summary>Not compressed: these clips are short, and ADPCM adds hiss to bright chimes.</summary>
    protected override byte[] Encode(short[] samples) => WavFormat.Write(samples, channels: 1, Signal.Rate);

    static (float Start, float Seconds, float Gain) ReadPlacement(WordReader words) => (
        words.Accept("at") ? words.Number(0, MaxSeconds) : 0,
        words.Accept("for") ? words.Number(0.005f, MaxSeconds) : 1,
        words.Accept("gain") ? words.Number(0.01f, 10) : 1);

    void ReadSweep(WordReader words, bool isNoise)
    {
        List<float> pitches = [];
        do
        {
            pitches.Add(words.Number(20, Signal.HighestPitch));
        }
        while (words.AtNumber);
        var (start, seconds, gain) = ReadPlacement(words);
        var sweep = new Sweep([.. pitches], seconds, isNoise);
        while (!words.AtEnd) sweep.ReadOption(words);
        layers.Add(new Layer(start, seconds, gain, sweep.Render));
    }

    void ReadNotes(WordReader words, Instrument instrument)
    {
        var melody = new Melody();
        while (words.Peek is not (null or "step" or "at" or "for" or "gain")) melody.ReadBeat(words);
        if (melody.Notes.Count == 0) throw words.Error("Expected notes after this.");
        var step = words.Accept("step") ? words.Number(0, 2) : 0;
        var (start, seconds, gain) = ReadPlacement(words);
        foreach (var note in melody.Notes)
        {
            var sound = Scale.Resolve(note, octave: 0, seconds);
            layers.Add(new Layer(start + (note.Start * step), seconds, gain, random => Damped(sound, random)));
        }

        float[] Damped(PlayedNote note, Random random)
        {
            var signal = instrument.Play(note, random);
            Array.Resize(ref signal, Signal.Samples(seconds));
            Signal.FadeOut(signal, signal.Length / 2);
            return signal;
        }
    }

    /// <param name="Gain">The layer's peak, relative to the other layers.</param>
    sealed record Layer(float Start, float Seconds, float Gain, Func<Random, float[]> Render);
}
