namespace Vorn.Core;

public static class AudioConverter
{
    /// <summary>Amplifies and clips samples of the range -1 to 1, and truncates them to 16 bits.</summary>
    /// <param name="length">The number of samples per channel.</param>
    public static short[] ToShorts(float[] samples, int length, int channels, float gain) =>
        Array.ConvertAll(samples[..(length * channels)], sample => (short)(Math.Clamp(sample * gain, -1, 1) * short.MaxValue));
}
