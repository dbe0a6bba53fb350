namespace Vorn.Engine;

/// <summary>
/// Keeps the mix below full scale without distorting it. It delays the signal by one block, so that the gain can glide down
/// before a peak arrives. A mix that stays below <see cref="Ceiling"/> passes unchanged.
/// </summary>
sealed class Limiter
{
    /// <summary>Leaves room for the peaks between samples, which a device's resampler brings out.</summary>
    public const float Ceiling = 0.95f;

    /// <summary>The fraction of the lost gain that returns with each block: a time constant of 0.25 s.</summary>
    const float Release = 0.02f;

    readonly float[] delayed = new float[AudioMixer.BlockLength];

    // Invariant: gain <= delayedLimit, so a straight line to any other such gain is safe for the whole delayed block.
    float gain = 1, delayedLimit = 1;

    /// <summary>Replaces a block with the limited previous block.</summary>
    public void Process(Span<float> block)
    {
        var peak = Ceiling;
        foreach (var sample in block) peak = Math.Max(peak, Math.Abs(sample));
        var limit = Ceiling / peak;
        var target = Math.Min(gain + ((1 - gain) * Release), Math.Min(limit, delayedLimit));
        var slope = (target - gain) / AudioMixer.BlockFrames;
        for (var i = 0; i < block.Length; i++)
        {
            (block[i], delayed[i]) = (delayed[i] * (gain + (slope * (i / AudioMixer.Channels))), block[i]);
        }
        gain = target;
        delayedLimit = limit;
    }
}
