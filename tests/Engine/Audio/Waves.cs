namespace Vorn.Engine.Tests;

/// <summary>Makes and measures test signals.</summary>
static class Waves
{
    /// <summary>A cosine, so that starting it without a fade would click.</summary>
    public static short[] Tone(float pitch, int frequency, float seconds, float level = 0.5f) =>
    [
        .. Enumerable.Range(0, (int)(frequency * seconds))
            .Select(i => Pcm.FromFloat(level * (float)Math.Cos(Math.Tau * pitch * i / frequency))),
    ];

    public static float[] Channel(AudioClip clip, int channel) =>
        [.. clip.Data.ToArray().Where((_, i) => i % clip.Channels == channel).Select(static sample => sample / Pcm.FullScale)];

    /// <summary>The amplitude of one frequency in a signal.</summary>
    public static double Level(float[] signal, float pitch, int frequency)
    {
        var (re, im) = (0.0, 0.0);
        for (var i = 0; i < signal.Length; i++)
        {
            var (sin, cos) = Math.SinCos(Math.Tau * pitch * i / frequency);
            re += signal[i] * cos;
            im += signal[i] * sin;
        }
        return 2 * double.Hypot(re, im) / signal.Length;
    }

    /// <summary>The largest difference between neighbouring samples; a click is a large one.</summary>
    public static float LargestStep(float[] signal) => signal.Zip(signal.Skip(1), static (a, b) => Math.Abs(a - b)).Max();
}
