namespace Vorn.Core;

/// <summary>
/// A sequence that follows from its seed alone. Other clients and the server compute it, too: every step, rounding to
/// single precision included, has to stay as it is.
/// </summary>
sealed class RandomSequence
{
    public long Seed { get; set; }

    public long Next()
    {
        Seed = unchecked((Seed * 1103515245) + 12345);
        var upper = (float)(Seed / (1L << 31));
        var share = upper * (1f / (1L << 31));
        return (long)(share * 10000f);
    }
}
