namespace Vorn.Engine;

/// <summary>
/// A small generator (PCG) for one emitter. Particles don't draw from the app's generator, so that showing or hiding an effect
/// never changes the game's own random numbers.
/// </summary>
sealed class ParticleRandom(uint seed)
{
    uint state = seed;

    /// <summary>From 0 to 1, excluding 1.</summary>
    public float Next()
    {
        state = (state * 747796405) + 2891336453;
        var word = ((state >> (int)((state >> 28) + 4)) ^ state) * 277803737;
        return (((word >> 22) ^ word) >> 8) / (float)(1 << 24);
    }

    public float In(FloatRange range) => float.Lerp(range.Min, range.Max, Next());
}
