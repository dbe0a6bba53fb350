/*
 * Evaluates one SVG animation element at any time. The constructor parses the attributes and
 * rejects keys that don't fit together, so the sampling code can index its arrays without checks.
 * At finds the interval between two keys and blends their values, and TransformAt turns that blend
 * into a matrix with the helpers that also serve ReadTransform. Nothing changes after
 * construction, so that several frames can be sampled in parallel.
 */
using System.Globalization;
using System.Numerics;
using System.Xml.Linq;

namespace Vorn.Packing;

/// <summary>An "animateTransform", or an "animate" of the opacity. Outside its time it holds its nearest value.</summary>
sealed class SvgTrack
{
    readonly XElement element;
    readonly string type;
    readonly Vector2[] values;
    readonly float[] keyTimes;
    /// <summary>
    /// One curve for each interval between keys, as x1, y1, x2, y2. Empty means linear blending.
    /// </summary>
    readonly float[][] splines;
    readonly float begin, duration;
    readonly bool repeats;

    public SvgTrack(XElement element)
    {
        // Must come first, since IsOpacity, Text and Error all read this field.
        this.element = element;
        if (Text("attributeName") != (IsOpacity ? "opacity" : "transform")) throw Error("This attribute can't be animated.");
        type = Text("type") ?? "translate";
        // Without "values", "from" and "to" become two keys. If either is missing, its text is an
        // empty list, which ToVector rejects. An opacity is stored in X.
        values = [.. Lists(Text("values") ?? $"{Text("from")};{Text("to")}").Select(value => ToVector(element, type, value))];
        // Keys without times are spread evenly: three values get 0, 0.5 and 1. A single value
        // would give 0 / 0, but the length check below rejects it.
        keyTimes = Text("keyTimes") is { } times
            ? Numbers(element, times)
            : [.. values.Select((_, i) => i / (values.Length - 1f))];
        splines = Text("keySplines") is { } curves ? Lists(curves) : [];
        begin = Seconds("begin");
        duration = Seconds("dur");
        repeats = Text("repeatCount") == "indefinite";

        var splinesFit = splines is [] || (splines.Length == values.Length - 1 && splines.All(static curve => curve.Length == 4));
        if (values.Length < 2 || keyTimes.Length != values.Length || !splinesFit || duration <= 0)
        {
            throw Error("An animation needs a dur, two or more values, and keyTimes and keySplines that match them.");
        }
    }

    public bool IsOpacity => element.Name.LocalName == "animate";

    public static bool Matches(XElement element) => element.Name.LocalName is "animate" or "animateTransform";

    /// <summary>Parses an element's own transform, such as "translate(16 -9) skewX(-20)".</summary>
    public static Matrix3x2 ReadTransform(XElement element) => ((string?)element.Attribute("transform") ?? "")
        .Split(['(', ')'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Chunk(2)
        .Select(step => ToMatrix(element, step[0], ToVector(element, step[0], Numbers(element, step[^1]))))
        .Aggregate(Matrix3x2.Identity, static (outer, inner) => inner * outer);

    /// <summary>
    /// With begin 1, dur 4 and key times 0, 0.25 and 1, time 3 gives progress 0.5. That is in the
    /// second interval, a third of the way along: (0.5 - 0.25) / 0.75.
    /// </summary>
    public Vector2 At(float time)
    {
        var progress = Math.Max((time - begin) / duration, 0);
        progress = repeats ? progress % 1 : Math.Min(progress, 1);
        // The clamp covers a first key time above the progress, where the search returns -1, and
        // the last key, which has no successor to blend with.
        var key = Math.Clamp(Array.FindLastIndex(keyTimes, start => start <= progress), 0, values.Length - 2);
        // The epsilon avoids a division by zero when two neighbouring keys have the same time.
        var fraction = Math.Clamp((progress - keyTimes[key]) / Math.Max(keyTimes[key + 1] - keyTimes[key], float.Epsilon), 0, 1);
        return Vector2.Lerp(values[key], values[key + 1], splines is [] ? fraction : Ease(splines[key], fraction));
    }

    public Matrix3x2 TransformAt(float time) => ToMatrix(element, type, At(time));

    /// <summary>Finds the point of a cubic Bézier curve at this x by bisection, and returns its y.</summary>
    static float Ease(float[] controls, float x)
    {
        // The step halves from 0.25 until t is within about 0.00002. This needs x to rise with t,
        // as it does when both control x values lie in 0 to 1. The local function reads the
        // current t, so the last call gives y at the t that was found.
        var t = 0.5f;
        for (var step = 0.25f; step > 1e-5f; step /= 2) t += Bezier(controls[0], controls[2]) < x ? step : -step;
        return Bezier(controls[1], controls[3]);

        // One coordinate of a curve from 0 to 1 with controls a and b. The start point's term is
        // zero and left out.
        float Bezier(float a, float b) => (3 * (1 - t) * t * (((1 - t) * a) + (t * b))) + (t * t * t);
    }

    static Matrix3x2 ToMatrix(XElement at, string type, Vector2 value) => type switch
    {
        "translate" => Matrix3x2.CreateTranslation(value),
        "scale" => Matrix3x2.CreateScale(value),
        "rotate" => Matrix3x2.CreateRotation(float.DegreesToRadians(value.X)),
        "skewX" => Matrix3x2.CreateSkew(float.DegreesToRadians(value.X), 0),
        _ => throw SvgRasterizer.ErrorAt(at, $"An animated group can't use '{type}'."),
    };

    /// <summary>
    /// A single number scales both axes, so "scale(2)" is (2, 2), but "translate(5)" is (5, 0).
    /// Three numbers, as in a rotation about a point, are an error.
    /// </summary>
    static Vector2 ToVector(XElement at, string type, float[] numbers) => numbers switch
    {
        [var x] => new Vector2(x, type == "scale" ? x : 0),
        [var x, var y] => new Vector2(x, y),
        _ => throw SvgRasterizer.ErrorAt(at, "A value is one or two numbers."),
    };

    static float[] Numbers(XElement at, string text) => Array.ConvertAll(
        text.Split([' ', ',', ';'], StringSplitOptions.RemoveEmptyEntries),
        word => float.TryParse(word, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw SvgRasterizer.ErrorAt(at, $"'{word}' is not a number."));

    float[][] Lists(string text) => Array.ConvertAll(text.Split(';'), list => Numbers(element, list));

    /// <summary>
    /// A missing "begin" is 0, and a missing "dur" becomes 0 too, which the constructor rejects.
    /// "1.5s" and "1.5" are the same, but "200ms" leaves "200m" and fails as a number.
    /// </summary>
    float Seconds(string name) => Numbers(element, (Text(name) ?? "").TrimEnd('s')).FirstOrDefault();

    string? Text(string name) => (string?)element.Attribute(name);

    SourceException Error(string text) => SvgRasterizer.ErrorAt(element, text);
}
