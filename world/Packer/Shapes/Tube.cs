using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>An elliptical cross-section of a tube. Its colour holds up to the next ring.</summary>
/// <param name="Radius">Along the tube's side axis, and across it. Zero makes a tip.</param>
readonly record struct Ring(Vector3 Center, Vector2 Radius, Color Color)
{
    /// <summary>The colour fades in from the previous ring instead of starting here.</summary>
    public bool Fades { get; init; }

    /// <summary>Null for a tube that is not skinned.</summary>
    public int? Bone { get; init; }
}

/// <summary>Where a vertex is on its tube.</summary>
/// <param name="Segment">The index of the ring before it.</param>
/// <param name="Fraction">From that ring (0) to the next (1).</param>
/// <param name="Around">0 to 1 around the tube.</param>
/// <param name="Distance">Metres along the centre line.</param>
readonly record struct TubePoint(int Segment, float Fraction, float Around, float Distance);

/// <summary>A surface swept along a Catmull-Rom curve through rings: limbs, cloth, hair, trunks and rails.</summary>
sealed record Tube(IReadOnlyList<Ring> Rings)
{
    // Rings this close together are a trim or a step, which needs no curve.
    const float ShortSegment = 0.035f;

    public int Sides { get; init; } = 8;

    /// <summary>Rows of quads between two rings.</summary>
    public int Steps { get; init; } = 2;

    /// <summary>The direction of the first radius at the first ring; it is carried along the curve without twisting.</summary>
    public Vector3 SideAxis { get; init; } = Vector3.UnitX;

    /// <summary>Keeps all rings perpendicular to this axis instead of to the curve.</summary>
    public Vector3? RingNormal { get; init; }

    /// <summary>Pleats around the tube. They deepen from the first ring to the last, to this fraction of the radius.</summary>
    public (int Count, float Depth) Folds { get; init; }

    /// <summary>Degrees left open around the seam, which is in front of a tube that runs downwards.</summary>
    public float Opening { get; init; }

    /// <summary>Relative width of the ink outline.</summary>
    public float Outline { get; init; } = 1;

    /// <summary>
    /// Uv is (around, metres along). Uv2 is (fold phase, 0 to 1 along), from which the shaders draw the lines in the folds.
    /// </summary>
    /// <param name="adjust">Changes each vertex before the normals are computed.</param>
    public MeshBuilder Build(Func<ShapeVertex, TubePoint, ShapeVertex>? adjust = null)
    {
        var mesh = new MeshBuilder();
        var (side, distance, previous) = (SideAxis, 0f, Rings[0].Center);
        var last = default(Section);
        // Each segment has vertices of its own, so that colours change sharply at a ring.
        for (var segment = 0; segment < Rings.Count - 1; segment++)
        {
            var steps = Vector3.Distance(Rings[segment].Center, Rings[segment + 1].Center) < ShortSegment ? 1 : Steps;
            var sections = new Section[steps + 1];
            for (var step = 0; step <= steps; step++)
            {
                var fraction = (float)step / steps;
                var center = CenterAt(segment, fraction);
                var tangent = (RingNormal ?? TangentAt(segment, fraction)).Normalized();
                side = Perpendicular(side, tangent);
                distance += Vector3.Distance(previous, center);
                previous = center;
                var point = new TubePoint(segment, fraction, Around: 0, distance);
                // Segments share the section at their common ring. Their tangents differ slightly there, which would leave gaps.
                sections[step] = segment > 0 && step == 0
                    ? last with { Point = point }
                    : new Section(point, center, side, Vector3.Cross(tangent, side));
            }
            last = sections[^1];
            mesh.AddGrid(Sides, steps, (column, row) =>
            {
                var point = sections[row].Point with { Around = (float)column / Sides };
                var vertex = VertexAt(sections[row], point);
                return adjust?.Invoke(vertex, point) ?? vertex;
            });
        }
        mesh.SmoothNormals();
        return mesh;
    }

    static Vector3 Perpendicular(Vector3 side, Vector3 tangent)
    {
        var projected = side - (tangent * Vector3.Dot(side, tangent));
        if (projected.LengthSquared() > 1e-6f) return projected.Normalized();
        return Vector3.Cross(tangent, MathF.Abs(tangent.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitZ).Normalized();
    }

    ShapeVertex VertexAt(in Section section, TubePoint point)
    {
        var (from, to) = (Rings[point.Segment], Rings[point.Segment + 1]);
        var gap = float.DegreesToRadians(Opening / 2);
        var angle = (MathF.PI / 2) - gap - ((MathF.Tau - (2 * gap)) * point.Around);
        var along = (point.Segment + point.Fraction) / (Rings.Count - 1);
        // The sine spaces the folds unevenly.
        var foldPhase = Folds.Count == 0 ? 0 : (Folds.Count * angle) + (1.1f * MathF.Sin(2 * angle));
        var radius = Vector3.Max(Interpolate(point.Segment, point.Fraction, static ring => new(ring.Radius, 0)), Vector3.Zero) *
            (1 + (Folds.Depth * along * MathF.Cos(foldPhase)));
        var position = section.Center +
            (section.Side * radius.X * MathF.Cos(angle)) + (section.Across * radius.Y * MathF.Sin(angle));
        var color = to.Fades ? Color.Lerp(from.Color, to.Color, point.Fraction) : from.Color;
        return new ShapeVertex(position, color.WithAlpha(OutlineAt(position, radius) / ShapeVertex.MaxOutline))
        {
            Uv = new Vector2(point.Around, point.Distance),
            Uv2 = new Vector2(foldPhase / MathF.Tau, along),
            Weight = (from.Bone, to.Bone) is ({ } first, { } second)
                ? new BoneWeight(first, second, 0, 0, new Vector4(1 - point.Fraction, point.Fraction, 0, 0))
                : default,
        };
    }

    /// <summary>Varies like the pressure of a brush, and thins out at tips.</summary>
    float OutlineAt(Vector3 position, Vector3 radius)
    {
        var pressure = 0.6f + (0.8f * Noise.Value(new Vector2((position.X * 7) + (position.Z * 5), position.Y * 6)));
        return Outline * pressure * (radius.X + radius.Y < 0.004f ? 0.3f : 1);
    }

    Vector3 CenterAt(int segment, float fraction) => Interpolate(segment, fraction, static ring => ring.Center);

    Vector3 TangentAt(int segment, float fraction) => CenterAt(segment, fraction + 0.01f) - CenterAt(segment, fraction - 0.01f);

    Vector3 Interpolate(int segment, float t, Func<Ring, Vector3> select)
    {
        return Spline.CatmullRom(At(segment - 1), At(segment), At(segment + 1), At(segment + 2), t);

        Vector3 At(int index) => select(Rings[Math.Clamp(index, 0, Rings.Count - 1)]);
    }

    readonly record struct Section(TubePoint Point, Vector3 Center, Vector3 Side, Vector3 Across);
}
