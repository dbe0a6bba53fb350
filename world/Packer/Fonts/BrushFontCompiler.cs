using System.Numerics;

namespace Vorn.Packing;

/// <summary>Turns the brush strokes of an "x.glyphs" source into the font "x". world/Content/README.md has the syntax.</summary>
sealed class BrushFontCompiler : ISourceCompiler
{
    const string Kind = "glyphs";

    /// <summary>Font units per source unit. A capital is 100 source units high.</summary>
    const float Scale = 8;

    /// <summary>How far the glyphs lean to the right, per unit of height.</summary>
    const float Slant = 0.16f;

    const int StepsPerSegment = 8, StepsPerCap = 5;

    public IReadOnlyList<string> Kinds => [Kind];

    public void Compile(SourceSet sources) => sources.ForEach(Kind, source =>
    {
        var glyphs = new SortedDictionary<char, GlyphOutline>();
        foreach (var statement in Statement.Parse(source))
        {
            var words = statement.Words();
            if (words.Word() is not [var character]) throw words.Error("Expected one character.");
            var glyph = new GlyphOutline((int)(words.Number(0, 300) * Scale), [.. statement.Children.Select(ReadStroke)]);
            words.ExpectEnd();
            if (!glyphs.TryAdd(character, glyph)) throw statement.Error($"There is a glyph '{character}' already.");
        }
        sources.Bake($"{source.Id}.ttf", [source], () => TrueTypeWriter.Write(glyphs));
    });

    /// <summary>Returns a clockwise contour: along the stroke's left edge, round its end, and back along the right.</summary>
    static Vector2[] ReadStroke(Statement statement)
    {
        var (words, points) = (statement.Words(), new List<Vector3>());
        while (!words.AtEnd) points.Add(new Vector3(words.Number(-100, 300), words.Number(-100, 300), words.Number(0, 100)));
        if (points.Count < 2) throw statement.Error("A stroke needs at least two points.");
        var spine = Spline.Sample(points, StepsPerSegment);
        return [.. EdgeAndCap(spine).Concat(EdgeAndCap([.. Enumerable.Reverse(spine)]))
            .Select(static point => new Vector2(point.X + ((point.Y - 50) * Slant), point.Y) * Scale)];
    }

    /// <param name="spine">Positions in x and y, and the brush's width in z.</param>
    static IEnumerable<Vector2> EdgeAndCap(Vector3[] spine)
    {
        var (center, left) = (Vector2.Zero, Vector2.Zero);
        for (var i = 0; i < spine.Length; i++)
        {
            var along = spine[Math.Min(i + 1, spine.Length - 1)] - spine[Math.Max(i - 1, 0)];
            var angle = MathF.Atan2(along.Y, along.X);
            center = new Vector2(spine[i].X, spine[i].Y);
            left = new Vector2(-MathF.Sin(angle), MathF.Cos(angle)) * spine[i].Z / 2;
            // The paper takes the ink unevenly.
            yield return center + (left * (0.88f + (0.24f * Noise.Value((center + left) / 9))));
        }
        for (var i = 1; i < StepsPerCap; i++)
        {
            // A flattened cap, like the tip of a brush that is pressed down.
            var (sin, cos) = MathF.SinCos(MathF.PI * i / StepsPerCap);
            yield return center + (left * cos) + (new Vector2(left.Y, -left.X) * sin * 0.6f);
        }
    }
}
