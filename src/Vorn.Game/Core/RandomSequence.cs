namespace Vorn.Core;

/// <summary>
/// A deterministic random sequence. Other clients and the server compute the same values, so no step may change, including
/// the rounding to single precision.
/// </summary>
sealed class RandomSequence
{
    public long Seed { get; set; }

    public long Next()
    {
        Seed = unchecked((Seed * 1103515245) + 12345);
        var upper = (float)(Seed / (1L << 31));
        var fraction = upper * (1f / (1L << 31));
        return (long)(fraction * 10000f);
    }
}
