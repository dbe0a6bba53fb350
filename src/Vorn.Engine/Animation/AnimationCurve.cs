using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vorn.Engine;

/// <summary>A point of an <see cref="AnimationCurve"/>. Tangents are slopes, in value per second.</summary>
public readonly record struct Keyframe(float Time, float Value, float InTangent = 0, float OutTangent = 0);

/// <summary>
/// An immutable cubic Hermite curve. In JSON it is an array of keys, each [time, value] or [time, value, in, out].
/// </summary>
[JsonConverter(typeof(AnimationCurveConverter))]
public sealed class AnimationCurve(params IEnumerable<Keyframe> keys) : IEquatable<AnimationCurve>
{
    readonly Keyframe[] keys = [.. keys.OrderBy(static key => key.Time)];

    /// <summary>Sorted by time.</summary>
    public ReadOnlySpan<Keyframe> Keys => keys;

    /// <summary>The time of the last key; 0 for an empty curve.</summary>
    public float EndTime => keys.Length > 0 ? keys[^1].Time : 0;

    /// <summary>Holds the first and last values outside the keys. An empty curve is 0 everywhere.</summary>
    public float Evaluate(float time)
    {
        if (keys.Length == 0) return 0;
        if (time <= keys[0].Time) return keys[0].Value;
        for (var i = 1; i < keys.Length; i++)
        {
            if (time < keys[i].Time) return Interpolate(keys[i - 1], keys[i], time);
        }
        return keys[^1].Value;
    }

    public bool Equals(AnimationCurve? other) => other != null && Keys.SequenceEqual(other.Keys);

    public override bool Equals(object? obj) => Equals(obj as AnimationCurve);

    public override int GetHashCode() => keys.Aggregate(keys.Length, HashCode.Combine);

    static float Interpolate(in Keyframe from, in Keyframe to, float time)
    {
        var duration = to.Time - from.Time;
        var t = (time - from.Time) / duration;
        var rest = 1 - t;
        var fromTangents = duration * t * rest * (rest * from.OutTangent - t * to.InTangent);
        return float.Lerp(from.Value, to.Value, t * t * (3 - 2 * t)) + fromTangents;
    }
}

sealed class AnimationCurveConverter : JsonConverter<AnimationCurve>
{
    readonly NumbersConverter<Keyframe> keyConverter = new(minCount: 2);

    public override AnimationCurve Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        if (reader.TokenType != JsonTokenType.StartArray) throw new JsonException();
        var keys = new List<Keyframe>();
        while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
        {
            keys.Add(keyConverter.Read(ref reader, typeof(Keyframe), options));
        }
        return new AnimationCurve(keys);
    }

    public override void Write(Utf8JsonWriter writer, AnimationCurve value, JsonSerializerOptions options)
    {
        writer.WriteStartArray();
        foreach (var key in value.Keys) keyConverter.Write(writer, key, options);
        writer.WriteEndArray();
    }
}
