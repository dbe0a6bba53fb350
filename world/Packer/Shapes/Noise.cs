using System.Numerics;

namespace Vorn.Packing;

/// <summary>Deterministic 2D value noise from 0 to 1, with one lattice point per unit.</summary>
static class Noise
{
    const int LongPeriod = 4096;

    /// <param name="period">The noise tiles after this many units; a power of two.</param>
    public static float Value(Vector2 point, int period = LongPeriod)
    {
        var cell = new Vector2(MathF.Floor(point.X), MathF.Floor(point.Y));
        var (x, y, mask) = ((int)cell.X, (int)cell.Y, period - 1);
        var (u, v) = (Smoothstep(0, 1, point.X - cell.X), Smoothstep(0, 1, point.Y - cell.Y));
        var lower = float.Lerp(Hash(x & mask, y & mask), Hash((x + 1) & mask, y & mask), u);
        var upper = float.Lerp(Hash(x & mask, (y + 1) & mask), Hash((x + 1) & mask, (y + 1) & mask), u);
        return float.Lerp(lower, upper, v);
    }

    /// <summary>Octaves of <see cref="Value"/>, each at twice the frequency and about half the amplitude.</summary>
    public static float Fractal(Vector2 point, int octaves = 4, int period = LongPeriod)
    {
        var (sum, total, amplitude) = (0f, 0f, 1f);
        for (var octave = 0; octave < octaves; octave++)
        {
            sum += amplitude * Value(point * (1 << octave), period << octave);
            total += amplitude;
            amplitude *= 0.55f;
        }
        return sum / total;
    }

    public static float Hash(int x, int y)
    {
        var hash = unchecked(((uint)x * 374761393) + ((uint)y * 668265263));
        hash = unchecked((hash ^ (hash >> 13)) * 1274126177);
        return ((hash ^ (hash >> 16)) & 0xffff) / 65535f;
    }

    /// <summary>Mixes a name into a seed. Unlike a string's hash code, the result is the same in every run.</summary>
    public static int Seed(string name, int seed = 17) => name.Aggregate(seed, static (hash, c) => unchecked((hash * 31) + c));

    /// <summary>0 at <paramref name="from"/> and 1 at <paramref name="to"/>, which may be the smaller of the two.</summary>
    public static float Smoothstep(float from, float to, float value)
    {
        var t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - (2 * t));
    }
}
