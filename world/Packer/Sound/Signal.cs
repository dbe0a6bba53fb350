namespace Vorn.Packing;

/// <summary>Operations on mono signals at the synthesiser's sample rate.</summary>
static class Signal
{
    /// <summary>In Hz. Half the mixer's rate: enough for these instruments, at half the size.</summary>
    public const int Rate = 24_000;

    /// <summary>In Hz, safely below half the sample rate.</summary>
    public const float HighestPitch = 9000;

    const int SineSteps = 4096;

    static readonly float[] SineTable =
        [.. Enumerable.Range(0, SineSteps + 1).Select(static i => float.SinPi(2f * i / SineSteps))];

    public static int Samples(float seconds) => (int)MathF.Round(seconds * Rate);

    /// <param name="cycles">Not negative.</param>
    public static float Sine(double cycles)
    {
        var position = cycles * SineSteps;
        var whole = (long)position;
        var index = whole & (SineSteps - 1);
        return SineTable[index] + ((SineTable[index + 1] - SineTable[index]) * (float)(position - whole));
    }

    /// <summary>Rises smoothly from 0 at t = 0 to 1 at t = 1.</summary>
    public static float Ease(float t) => Noise.Smoothstep(0, 1, t);

    /// <summary>White noise from -1 to 1.</summary>
    public static float Signed(this Random random) => (random.NextSingle() * 2) - 1;

    public static float Peak(float[] signal) => Math.Max(signal.Max(), -signal.Min());

    /// <summary>Adds a part from a start time in seconds, as far as the signal reaches.</summary>
    public static void Mix(float[] signal, float start, float[] part, float gain)
    {
        var offset = Samples(start);
        var length = Math.Min(part.Length, signal.Length - offset);
        for (var i = 0; i < length; i++) signal[offset + i] += part[i] * gain;
    }

    public static void FadeOut(float[] signal, int samples)
    {
        for (var i = 0; i < Math.Min(samples, signal.Length); i++) signal[^(i + 1)] *= Ease((float)i / samples);
    }

    public static void HighPass(Span<float> signal, float cutoff)
    {
        var (low, coefficient) = (0f, MathF.Tau * cutoff / Rate);
        foreach (ref var sample in signal)
        {
            low += (sample - low) * coefficient;
            sample -= low;
        }
    }
}

/// <summary>A state-variable band-pass filter with unit gain at its centre. It stays stable while the centre moves.</summary>
struct BandPass
{
    float band, low, tunedTo, slope;

    /// <param name="centre">In Hz.</param>
    /// <param name="width">The bandwidth as a fraction of the centre.</param>
    public float Next(float input, float centre, float width)
    {
        if (centre != tunedTo)
        {
            tunedTo = centre;
            slope = MathF.Tan(MathF.PI * centre / Signal.Rate);
        }
        var output = (band + (slope * (input - low))) / (1 + (slope * (slope + width)));
        band = (2 * output) - band;
        low += 2 * slope * output;
        return output * width;
    }
}
