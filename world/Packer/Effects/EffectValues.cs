using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the kinds of value that effect settings take.</summary>
static class EffectValues
{
    /// <summary>"MIN [MAX]".</summary>
    public static FloatRange Range(this WordReader words)
    {
        var min = words.Number();
        var max = words.NumberOr(min);
        return max >= min ? new FloatRange(min, max) : throw words.Error("The smaller number comes first.");
    }

    /// <summary>"TIME VALUE ...". The curve starts at full speed, never overshoots a key, and settles on the last.</summary>
    public static AnimationCurve Curve(this WordReader words)
    {
        var keys = Keys(words);
        var tangents = new float[keys.Count];
        for (var i = 1; i < keys.Count - 1; i++)
        {
            // The harmonic mean of the slopes keeps the curve monotone.
            var (before, after) = (Slope(i - 1), Slope(i));
            tangents[i] = before * after > 0 ? 2 * before * after / (before + after) : 0;
        }
        // The first span is a parabola.
        if (keys.Count > 1) tangents[0] = (2 * Slope(0)) - tangents[1];
        return new AnimationCurve(keys.Zip(tangents, static (key, slope) => key with { InTangent = slope, OutTangent = slope }));

        float Slope(int span) => (keys[span + 1].Value - keys[span].Value) / (keys[span + 1].Time - keys[span].Time);
    }

    /// <summary>"TIME ALPHA ...".</summary>
    public static Gradient AlphaKeys(this WordReader words) =>
        new() { Keys = [.. Keys(words).Select(static key => new ColorKey(key.Time, Color.White.WithAlpha(key.Value)))] };

    /// <summary>"COLOUR ...", spread evenly from 0 to 1.</summary>
    public static Gradient EvenColorKeys(this WordReader words, Palette palette)
    {
        var colors = words.Colors(palette);
        var step = 1f / Math.Max(colors.Length - 1, 1);
        return new Gradient { Keys = [.. colors.Select((color, i) => new ColorKey(i * step, color))] };
    }

    public static Color[] Colors(this WordReader words, Palette palette)
    {
        List<Color> colors = [words.Color(palette)];
        while (!words.AtEnd) colors.Add(words.Color(palette));
        return [.. colors];
    }

    static List<Keyframe> Keys(WordReader words)
    {
        var keys = new List<Keyframe>();
        do
        {
            var time = words.Number();
            var rises = keys.Count == 0 || time > keys[^1].Time;
            if (time is < 0 or > 1 || !rises) throw words.Error("Times must rise from 0 to 1.");
            keys.Add(new Keyframe(time, words.Number()));
        }
        while (!words.AtEnd);
        return keys;
    }
}
