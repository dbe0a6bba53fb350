using System.Numerics;

namespace Vorn.Engine;

public readonly record struct ColorKey(float Time, Color Color);

/// <summary>Colours that blend linearly between keys. The ends are held, and a gradient without keys is white.</summary>
public sealed record Gradient
{
    /// <summary>Sorted by time.</summary>
    public ColorKey[] Keys { get; init; } = [];

    public Vector4 Evaluate(float time)
    {
        var keys = Keys;
        if (keys.Length == 0) return Vector4.One;
        if (time <= keys[0].Time) return keys[0].Color.ToVector();
        for (var i = 1; i < keys.Length; i++)
        {
            var (from, to) = (keys[i - 1], keys[i]);
            if (time >= to.Time) continue;
            return Vector4.Lerp(from.Color.ToVector(), to.Color.ToVector(), (time - from.Time) / (to.Time - from.Time));
        }
        return keys[^1].Color.ToVector();
    }
}
