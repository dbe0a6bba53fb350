using System.Numerics;

namespace Vorn.Engine;

/// <summary>Keys for the objects below an <see cref="Animator"/> or <see cref="AnimationPlayer"/>.</summary>
public sealed class AnimationClip : Asset
{
    /// <summary>In seconds.</summary>
    public float Length { get; init; }

    /// <summary>A clip that doesn't loop holds its last frame.</summary>
    public bool Loop { get; init; }

    public TransformTrack[] Transforms { get; init; } = [];

    public ToggleTrack[] Toggles { get; init; } = [];

    /// <summary>Converts the seconds played so far to a time within the clip.</summary>
    internal float Wrap(double time) =>
        (float)(Loop && Length > 0 ? time - Math.Floor(time / Length) * Length : Math.Min(time, Length));
}

/// <param name="Time">Seconds from the start of the clip. The keys of a track are sorted by time.</param>
public readonly record struct TrackKey<T>(float Time, T Value);

/// <summary>An object's local transform, interpolated linearly. A channel without keys is not animated.</summary>
/// <param name="Path">Relative to the animated root, such as "hips/spine"; "" is the root. Unknown paths are skipped.</param>
public sealed record TransformTrack(string Path)
{
    public TrackKey<Vector3>[] Positions { get; init; } = [];
    public TrackKey<Quaternion>[] Rotations { get; init; } = [];
    public TrackKey<Vector3>[] Scales { get; init; } = [];
}

/// <summary>Switches an object or a component on and off. The first key also applies before its time.</summary>
/// <param name="Component">The class name of the component to enable, or "" to activate the object itself.</param>
public sealed record ToggleTrack(string Path, TrackKey<bool>[] Keys, string Component = "");

/// <summary>Samples the keys of a track, which must not be empty. The first and last values are held.</summary>
public static class TrackKeys
{
    public static Vector3 Sample(this TrackKey<Vector3>[] keys, float time)
    {
        var index = Locate(keys, time, out var fraction);
        return fraction == 0 ? keys[index].Value : Vector3.Lerp(keys[index].Value, keys[index + 1].Value, fraction);
    }

    /// <summary>Takes the shorter arc. Not a slerp: between keys a frame or so apart, the difference is invisible.</summary>
    public static Quaternion Sample(this TrackKey<Quaternion>[] keys, float time)
    {
        var index = Locate(keys, time, out var fraction);
        return fraction == 0 ? keys[index].Value : Quaternion.Lerp(keys[index].Value, keys[index + 1].Value, fraction);
    }

    public static bool Sample(this TrackKey<bool>[] keys, float time) => keys[Locate(keys, time, out _)].Value;

    /// <summary>Returns the index of the last key at or before the time, and the fraction of the way to the next key.</summary>
    static int Locate<T>(TrackKey<T>[] keys, float time, out float fraction)
    {
        var (low, high) = (0, keys.Length - 1);
        fraction = 0;
        if (time >= keys[high].Time) return high;
        if (!(time >= keys[0].Time)) return 0;
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            if (keys[middle].Time <= time) low = middle;
            else high = middle;
        }
        fraction = (time - keys[low].Time) / (keys[high].Time - keys[low].Time);
        return low;
    }
}
