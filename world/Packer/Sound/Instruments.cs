namespace Vorn.Packing;

/// <summary>Renders single notes. All instruments are about equally loud.</summary>
abstract class Instrument
{
    const float VibratoRate = 5.2f, VibratoDelay = 0.18f, VibratoRise = 0.35f, SlideDelay = 0.05f, SlideTime = 0.14f;

    static readonly Dictionary<string, Instrument> ByName = new()
    {
        ["zither"] = new Zither(),
        ["bell"] = new Bell(),
        ["flute"] = new Flute(),
    };

    public static Instrument? Find(string name) => ByName.GetValueOrDefault(name);

    public abstract float[] Play(PlayedNote note, Random random);

    /// <summary>The fundamental's phase in cycles at each sample, following the note's slide and a late vibrato.</summary>
    /// <param name="vibrato">Its depth as a fraction of the pitch.</param>
    protected static double[] Phases(PlayedNote note, float seconds, float vibrato)
    {
        var phases = new double[Signal.Samples(seconds)];
        for (var i = 1; i < phases.Length; i++)
        {
            var time = (float)i / Signal.Rate;
            var pitch = float.Lerp(note.StartPitch, note.Pitch, Signal.Ease((time - SlideDelay) / SlideTime));
            var bend = vibrato * Signal.Ease((time - VibratoDelay) / VibratoRise) * Signal.Sine(time * VibratoRate);
            phases[i] = phases[i - 1] + (pitch * (1 + bend) / Signal.Rate);
        }
        return phases;
    }
}

/// <summary>An instrument that is struck or plucked: a sum of decaying partials, whatever the note's length.</summary>
abstract class Ringing : Instrument
{
    public const float MaxSeconds = 5;

    const float Attack = 0.003f, Vibrato = 0.011f, Inaudible = 0.0004f;

    public override float[] Play(PlayedNote note, Random random)
    {
        var phases = Phases(note, MaxSeconds, note.HasVibrato ? Vibrato : 0);
        var signal = new float[phases.Length];
        var length = 0;
        foreach (var partial in Partials(note.Pitch, random))
        {
            if (partial.Ratio * note.Pitch <= Signal.HighestPitch) length = Math.Max(length, Add(partial, phases, signal));
        }
        Array.Resize(ref signal, Math.Max(length, 1));
        for (var i = 0; i < Math.Min(Signal.Samples(Attack), length); i++) signal[i] *= Signal.Ease(i / (Attack * Signal.Rate));
        Signal.FadeOut(signal, length / 4);
        return signal;
    }

    protected abstract IEnumerable<Partial> Partials(float pitch, Random random);

    /// <summary>Returns how many samples the partial lasts.</summary>
    static int Add(Partial partial, double[] phases, float[] signal)
    {
        var (level, decay) = (partial.Level, MathF.Exp(-partial.Decay / Signal.Rate));
        var i = 0;
        for (; i < signal.Length && level is > Inaudible or < -Inaudible; i++, level *= decay)
        {
            signal[i] += level * Signal.Sine(phases[i] * partial.Ratio);
        }
        return i;
    }

    /// <param name="Ratio">Its frequency as a multiple of the fundamental.</param>
    /// <param name="Decay">The rate of its exponential decay, per second.</param>
    protected readonly record struct Partial(float Ratio, float Level, float Decay);
}

/// <summary>A long string, plucked near its bridge.</summary>
sealed class Zither : Ringing
{
    const int Harmonics = 16;

    /// <summary>A stiff string's upper partials are slightly sharp.</summary>
    const float Stiffness = 0.00006f;

    protected override IEnumerable<Partial> Partials(float pitch, Random random)
    {
        var pluckPoint = 0.15f + (0.03f * random.Signed());
        // Low strings ring longer.
        var damping = MathF.Sqrt(pitch / 300);
        for (var k = 1; k <= Harmonics; k++)
        {
            var ratio = k * (1 + (Stiffness * ((k * k) - 1)));
            var level = Signal.Sine(k * pluckPoint / 2) / MathF.Pow(k, 1.2f);
            yield return new Partial(ratio, level, (1 + (0.85f * k)) * damping);
            // The string also swings parallel to the soundboard: quieter, longer, and just enough out of tune to shimmer.
            if (k <= 3) yield return new Partial(ratio * 1.0012f, level * 0.3f, (0.5f + (0.35f * k)) * damping);
        }
    }
}

/// <summary>A small bronze chime.</summary>
sealed class Bell : Ringing
{
    protected override IEnumerable<Partial> Partials(float pitch, Random random) =>
    [
        new(1, 0.36f, 1.3f), new(1.003f, 0.14f, 1.1f), new(2, 0.06f, 2.2f), new(2.76f, 0.14f, 4), new(5.4f, 0.06f, 9),
        new(8.93f, 0.025f, 18),
    ];
}

/// <summary>A bamboo flute: a few harmonics that grow with the breath, and the breath's own noise.</summary>
sealed class Flute : Instrument
{
    const float Attack = 0.07f, Release = 0.09f, Level = 0.24f, LightVibrato = 0.003f, Vibrato = 0.008f;

    /// <summary>In seconds. Each note begins with a puff of air that decays at this time constant.</summary>
    const float ChiffTime = 0.05f;

    public override float[] Play(PlayedNote note, Random random)
    {
        var seconds = note.Seconds + Release;
        var phases = Phases(note, seconds, note.HasVibrato ? Vibrato : LightVibrato);
        var signal = new float[phases.Length];
        var (edge, air, tremor) = (default(BandPass), default(BandPass), default(BandPass));
        for (var i = 0; i < signal.Length; i++)
        {
            var (time, phase) = ((float)i / Signal.Rate, phases[i]);
            // A long note swells and then runs out of breath.
            var swell = 1 + (Math.Min(note.Seconds, 2) * 0.2f * (Signal.Sine(0.15f + (0.6f * time / seconds)) - 0.6f));
            var unsteady = 1 + (3 * tremor.Next(random.Signed(), 6, 1));
            var breath = Signal.Ease(time / Attack) * Signal.Ease((seconds - time) / (Release * 1.5f)) * swell * unsteady;
            var overtones = (0.3f * Signal.Sine(2 * phase)) + (0.17f * Signal.Sine(3 * phase)) + (0.05f * Signal.Sine(4 * phase))
                + (0.025f * Signal.Sine(5 * phase));
            var noise = (0.35f * edge.Next(random.Signed(), note.Pitch, 0.12f)) + (0.05f * air.Next(random.Signed(), 2600, 0.8f));
            var chiff = 1 + (5 * MathF.Exp(-time / ChiffTime));
            signal[i] = Level * breath * (Signal.Sine(phase) + (overtones * breath) + (noise * chiff));
        }
        return signal;
    }
}
