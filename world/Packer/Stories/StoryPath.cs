using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Where a camera or an actor is at a time, and the point that it faces.</summary>
readonly record struct StoryKey(float Time, Vector3 Position, Vector3 Target);

/// <summary>A smooth path through keys in time order. It starts and ends at rest.</summary>
sealed class StoryPath(IReadOnlyList<StoryKey> keys)
{
    const float SamplesPerSecond = 60;

    public TransformTrack ToTrack(string node)
    {
        var samples = Sample().ToList();
        return new TransformTrack(node)
        {
            Positions = [.. samples.Select(static key => new TrackKey<Vector3>(key.Time, key.Position))],
            Rotations = [.. samples.Select(static key => new TrackKey<Quaternion>(key.Time, Facing(key)))],
        };
    }

    static Quaternion Facing(StoryKey key) => Rotation.Look(key.Target - key.Position);

    IEnumerable<StoryKey> Sample()
    {
        for (var i = 0; i + 1 < keys.Count; i++)
        {
            var steps = (int)MathF.Ceiling((keys[i + 1].Time - keys[i].Time) * SamplesPerSecond);
            for (var step = 0; step < steps; step++)
            {
                var t = (float)step / steps;
                yield return new StoryKey(
                    float.Lerp(keys[i].Time, keys[i + 1].Time, t),
                    Hermite(i, t, static key => key.Position),
                    Hermite(i, t, static key => key.Target));
            }
        }
        yield return keys[^1];
    }

    /// <param name="t">The fraction of the way from key <paramref name="i"/> to the next.</param>
    Vector3 Hermite(int i, float t, Func<StoryKey, Vector3> value)
    {
        var (seconds, rest) = (keys[i + 1].Time - keys[i].Time, 1 - t);
        var tangents = (Velocity(i, value) * rest) - (Velocity(i + 1, value) * t);
        return Vector3.Lerp(value(keys[i]), value(keys[i + 1]), t * t * (3 - (2 * t))) + (tangents * seconds * t * rest);
    }

    /// <summary>Zero at the ends and beside a repeated key, so that a pause does not drift.</summary>
    Vector3 Velocity(int i, Func<StoryKey, Vector3> value)
    {
        if (i == 0 || i == keys.Count - 1) return Vector3.Zero;
        var (before, here, after) = (value(keys[i - 1]), value(keys[i]), value(keys[i + 1]));
        return here.Near(before) || here.Near(after) ? Vector3.Zero : (after - before) / (keys[i + 1].Time - keys[i - 1].Time);
    }
}
