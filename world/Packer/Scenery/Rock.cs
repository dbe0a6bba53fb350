using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A jittered lathe whose colour fades from foot to top: a boulder or a mountain.</summary>
sealed record Rock(Vector3 Foot, float Radius, float Height, int Seed)
{
    // (radius, height) as fractions. The first ring is underground, so that a rock can stand on a slope.
    static readonly Vector2[] BoulderProfile =
        [new(0.95f, -0.2f), new(1, 0.25f), new(0.9f, 0.58f), new(0.74f, 0.85f), new(0.46f, 0.97f), new(0, 1)];

    /// <summary>At the foot, at two thirds of the height, and at the top.</summary>
    public required (Color Foot, Color Middle, Color Top) Colors { get; init; }

    public int Sides { get; init; } = 7;

    /// <summary>The width at the top, as a fraction of an untapered rock's.</summary>
    public float Taper { get; init; } = 1;

    public MeshBuilder BuildBoulder()
    {
        var random = new Random(Seed);
        var (lean, turn) = (new Vector3(Range(-0.22f, 0.22f), 0, Range(-0.1f, 0.1f)) * Math.Min(Height, 2 * Radius), Range(0, 6));
        var ribs = Enumerable.Range(0, Sides).Select(_ => Range(0.74f, 1.2f)).ToArray();
        var rings = Array.ConvertAll(BoulderProfile, ring => Enumerable.Range(0, Sides).Select(side =>
        {
            var radius = ring.X * ribs[side] * Range(0.86f, 1.14f);
            var height = ring.Y + (Range(-0.07f, 0.07f) * ring.X);
            var vertex = VertexAt(turn + (side * MathF.Tau / Sides), radius, height, Range(0.8f, 2.2f));
            return vertex with { Position = vertex.Position + (lean * height) };
        }).ToArray());

        var (across, up) = (MathF.Ceiling(Radius * 1.3f), Math.Max(0.5f, Height * 0.3f));
        return Lathe(Sides, rings.Length - 1, (column, row) => rings[row][column % Sides] with
        {
            Uv = new Vector2(across * column / Sides, turn + (up * BoulderProfile[row].Y)),
            Uv2 = Crease(column, row, BoulderProfile[row].Y),
        });

        float Range(float from, float to) => float.Lerp(from, to, random.NextSingle());
    }

    public MeshBuilder BuildPeak()
    {
        var offset = 2 + (90 * Noise.Hash(Seed, 0));
        var (lean, rows) = ((Noise.Hash(Seed, 1) - 0.5f) * 0.2f * Height, Sides - 1);
        return Lathe(Sides, rows, (column, row) =>
        {
            var (t, angle) = (MathF.Sin(row * MathF.PI / 2 / rows), (column % Sides) * MathF.Tau / Sides);
            var sample = new Vector2(offset + (MathF.Cos(angle) * 1.3f) + (t * 2), offset + (MathF.Sin(angle) * 1.3f) + (t * 5));
            var profile = row == rows ? 0 : MathF.Pow(1 - (t * t * t), 0.6f) * (1.15f - (0.55f * t));
            var radius = profile * (0.35f + (1.3f * Noise.Fractal(sample, 3)));
            var vertex = VertexAt(angle, radius, t, outline: 0.6f + Noise.Value(sample * 3));
            return vertex with
            {
                Position = vertex.Position + new Vector3(lean * t, 0, 0),
                Uv = new Vector2(2f * column / Sides, offset + (t * 1.5f)),
                Uv2 = Crease(column, row / 2, t),
            };
        });
    }

    static MeshBuilder Lathe(int sides, int rows, Func<int, int, ShapeVertex> vertexAt)
    {
        var mesh = new MeshBuilder();
        mesh.AddGrid(sides, rows, vertexAt);
        mesh.SmoothNormals();
        return mesh;
    }

    /// <summary>Ink lines run down the ribs. They swell where the value passes 1 and break off where it stays below.</summary>
    Vector2 Crease(int column, int row, float height)
    {
        var pressure = float.Lerp(0.72f, 1.04f, MathF.Sqrt(Noise.Hash(Seed + (column % Sides), row)));
        // All ribs meet at the top, where their lines would form a star.
        pressure *= float.Lerp(1, 0.6f, Noise.Smoothstep(0.85f, 1, height));
        return SurfaceCode.Smooth(Surface.Rock, column % 2 == 0 ? pressure : -pressure);
    }

    ShapeVertex VertexAt(float angle, float radius, float height, float outline)
    {
        radius *= Radius * float.Lerp(1, Taper, height);
        var position = new Vector3(MathF.Cos(angle) * radius, height * Height, MathF.Sin(angle) * radius * 0.88f);
        var lower = Color.Lerp(Colors.Foot, Colors.Middle, Noise.Smoothstep(0, 0.6f, height));
        var color = Color.Lerp(lower, Colors.Top, Noise.Smoothstep(0.55f, 0.92f, height));
        return new ShapeVertex(Foot + position, color.WithAlpha(outline / ShapeVertex.MaxOutline));
    }
}
