using System.Numerics;

namespace Vorn.Engine;

public enum ShapeKind
{
    /// <summary>Emits from the origin in all directions.</summary>
    Point,

    /// <summary>Emits from a disc in the xz plane, within <see cref="EmitterShape.Angle"/> of +y.</summary>
    Cone,

    /// <summary>Emits from inside a box, along +y.</summary>
    Box,

    /// <summary>Emits from a ring in the xz plane, away from its centre.</summary>
    Circle,
}

/// <summary>Where particles start, and in which direction they fly.</summary>
public sealed record EmitterShape
{
    public ShapeKind Kind { get; init; }

    /// <summary>The start distance from the y axis for a cone or a circle.</summary>
    public FloatRange Radius { get; init; }

    /// <summary>Half the opening of a cone, in degrees.</summary>
    public float Angle { get; init; }

    /// <summary>The edges of a box, which is centred on the origin.</summary>
    public Vector3 Size { get; init; }

    internal (Vector3 Position, Vector3 Direction) Sample(ParticleRandom random)
    {
        if (Kind == ShapeKind.Box)
        {
            return (Size * (new Vector3(random.Next(), random.Next(), random.Next()) - new Vector3(0.5f)), Vector3.UnitY);
        }
        var (sin, cos) = MathF.SinCos(random.Next() * MathF.Tau);
        var outward = new Vector3(sin, 0, cos);
        // Uniform in the squared radius is uniform in area.
        var radius = MathF.Sqrt(float.Lerp(Radius.Min * Radius.Min, Radius.Max * Radius.Max, random.Next()));
        if (Kind == ShapeKind.Circle) return (outward * radius, outward);
        // Uniform in height is uniform on the sphere.
        var lowest = Kind == ShapeKind.Cone ? MathF.Cos(float.DegreesToRadians(Angle)) : -1;
        var height = float.Lerp(lowest, 1, random.Next());
        var direction = (outward * MathF.Sqrt(Math.Max(0, 1 - (height * height)))) with { Y = height };
        return (Kind == ShapeKind.Cone ? outward * radius : Vector3.Zero, direction);
    }
}
