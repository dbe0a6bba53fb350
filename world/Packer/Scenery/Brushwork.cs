/*
 * Turns the statements of one named definition into filled polygons and paints them, in the order
 * they were read, on a Skia canvas. The constructor does all the reading: Expander passes
 * statements to AddMark, which stores a Mark and widens Min and Max. Both are final once the
 * constructor returns, so a caller can size its canvas from them before it calls Draw. Render
 * supplies the bitmap for such a drawing.
 */
using System.Numerics;
using SkiaSharp;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A list of brush marks, read from "stroke", "dot" and "wash" statements. Y points up.</summary>
sealed class Brushwork
{
    const int StrokeSegments = 12, DotCorners = 8;

    // A Gaussian blur is invisible beyond this many standard deviations.
    const float BlurReach = 2.5f;

    readonly List<Mark> marks = [];
    readonly Palette palette;

    public Brushwork(string name, IReadOnlyDictionary<string, Statement> definitions, Palette palette)
    {
        this.palette = palette;
        new Expander(definitions, AddMark).Run(definitions[name], Scope.For(name));
        if (marks.Count == 0) throw definitions[name].Error("Nothing is painted here.");
    }

    public Vector2 Min { get; private set; } = new(float.MaxValue);

    public Vector2 Max { get; private set; } = new(float.MinValue);

    /// <summary>Returns premultiplied pixels, with rows from bottom to top.</summary>
    public static ImageData Render(int width, int height, Action<SKCanvas> draw)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear();
        draw(canvas);
        return new ImageData(width, height, bitmap.Bytes);
    }

    /// <param name="origin">The pixel at which (0, 0) is drawn.</param>
    public void Draw(SKCanvas canvas, Vector2 origin, float pixelsPerUnit)
    {
        canvas.Save();
        // The scale applies to a point first and the move second, so the origin is in pixels.
        // Nothing flips y, so a higher y lands in a later row of the bitmap.
        canvas.Translate(origin.X, origin.Y);
        canvas.Scale(pixelsPerUnit);
        foreach (var mark in marks) mark.Draw(canvas);
        canvas.Restore();
    }

    /// <summary>The outline of a quadratic curve that swells to its full radius and tapers again.</summary>
    static Vector2[] ReadStroke(WordReader words)
    {
        var (from, control, to, radius) = (words.Vector2(), words.Vector2(), words.Vector2(), words.Number());
        // The clamp keeps the divisions by belly and by 1 - belly away from zero.
        var (belly, bluntness) = (Math.Clamp(words.NumberOr(0.35f), 0.01f, 0.99f), words.NumberOr(0));
        var outline = new Vector2[2 * (StrokeSegments + 1)];
        for (var i = 0; i <= StrokeSegments; i++)
        {
            var t = Noise.Smoothstep(0, StrokeSegments, i);
            var (first, second) = (Vector2.Lerp(from, control, t), Vector2.Lerp(control, to, t));
            var tangent = (second - first).Normalized();
            // Rises along a quarter sine to 1 at the belly, then falls to 0. With a belly of 0.35,
            // t = 0.675 is halfway down: 0.325 / 0.65 = 0.5, and the sine of 45 degrees gives
            // 0.71. A bluntness of 1 keeps the full radius up to the tips.
            var swell = MathF.Sin((t < belly ? t / belly : (1 - t) / (1 - belly)) * MathF.PI / 2);
            var side = new Vector2(-tangent.Y, tangent.X) * radius * float.Lerp(swell, 1, bluntness);
            var center = Vector2.Lerp(first, second, t);
            outline[i] = center + side;
            // The other side is filled from the end backwards, so the points run once around the
            // stroke: step 0 fills 0 and 25, step 12 fills 12 and 13.
            outline[^(i + 1)] = center - side;
        }
        return outline;
    }

    /// <summary>
    /// For radius 1 the corners lie at 1 / cos(22.5 degrees) = 1.082, which puts the middles of the
    /// sides at 1.
    /// </summary>
    static Vector2[] ReadDot(WordReader words)
    {
        // The rounded outline touches the middles of the polygon's sides.
        var (center, radius) = (words.Vector2(), words.Number() / MathF.Cos(MathF.PI / DotCorners));
        var angles = Enumerable.Range(0, DotCorners).Select(static corner => corner * MathF.Tau / DotCorners);
        return [.. angles.Select(angle => center + (radius * new Vector2(MathF.Cos(angle), MathF.Sin(angle))))];
    }

    static Vector2[] ReadWash(WordReader words)
    {
        List<Vector2> corners = [words.Vector2(), words.Vector2(), words.Vector2()];
        while (words.AtNumber) corners.Add(words.Vector2());
        return [.. corners];
    }

    void AddMark(Statement statement, Scope scope)
    {
        var words = statement.Arguments();
        var corners = statement.Keyword switch
        {
            "stroke" => ReadStroke(words),
            "dot" => ReadDot(words),
            "wash" => ReadWash(words),
            _ => throw statement.UnknownKeyword(),
        };
        // The transform moves only the corners; the blur and edge widths read below stay in the
        // image's own units.
        corners = Array.ConvertAll(corners, corner => Vector2.Transform(corner, scope.Transform));
        var mark = new Mark(corners, words.Color(palette));
        while (!words.AtEnd)
        {
            mark = words.Word() switch
            {
                "alpha" => mark with { Color = mark.Color.WithAlpha(words.Number()) },
                "blur" => mark with { Blur = words.Number() },
                "edge" => mark with { EdgeWidth = words.Number(), EdgeColor = words.Color(palette) },
                "round" => mark with { Roundness = words.Number() },
                _ => throw words.UnknownOption(),
            };
        }
        marks.Add(mark);
        // The edge and the blur reach beyond the corners. An edge of 0.02 with a blur of 0.04 adds
        // 0.02 + 2.5 * 0.04 = 0.12 on each side.
        var reach = new Vector2(mark.EdgeWidth + (BlurReach * mark.Blur));
        foreach (var corner in mark.Corners)
        {
            Min = Vector2.Min(Min, corner - reach);
            Max = Vector2.Max(Max, corner + reach);
        }
    }

    /// <summary>A filled polygon with rounded corners.</summary>
    sealed record Mark(Vector2[] Corners, Color Color)
    {
        /// <summary>0 keeps the corners sharp; 1 rounds them up to the middles of the sides.</summary>
        public float Roundness { get; init; } = 1;

        public float Blur { get; init; }

        public float EdgeWidth { get; init; }

        public Color EdgeColor { get; init; }

        public void Draw(SKCanvas canvas)
        {
            using var path = Outline();
            using var blur = Blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Blur) : null;
            using var paint = new SKPaint { IsAntialias = true, MaskFilter = blur, ColorF = ToSkia(Color) };
            canvas.DrawPath(path, paint);
            // Skia draws a stroke of width 0 as a hairline, so without an edge the stroke must be
            // skipped.
            if (EdgeWidth == 0) return;
            // The edge is centred on the outline, so half its width covers the fill. The paint
            // still carries the blur.
            paint.IsStroke = true;
            paint.StrokeWidth = EdgeWidth;
            paint.StrokeJoin = SKStrokeJoin.Round;
            paint.ColorF = ToSkia(EdgeColor);
            canvas.DrawPath(path, paint);
        }

        static SKColorF ToSkia(Color color) => new(color.R, color.G, color.B, color.A);

        SKPath Outline()
        {
            using var path = new SKPathBuilder();
            for (var i = 0; i < Corners.Length; i++)
            {
                var (previous, next) = (Corners[(i + Corners.Length - 1) % Corners.Length], Corners[(i + 1) % Corners.Length]);
                // Each corner becomes a curve with the corner as its control point, from a point
                // on the previous side to one on the next. A roundness of 1 puts both at the
                // middles, so neighbouring curves meet; at 0 both are the corner itself.
                var enter = Vector2.Lerp(Corners[i], previous, Roundness / 2);
                if (i == 0) path.MoveTo(enter);
                else path.LineTo(enter);
                path.QuadTo(Corners[i], Vector2.Lerp(Corners[i], next, Roundness / 2));
            }
            path.Close();
            return path.Detach();
        }
    }
}
