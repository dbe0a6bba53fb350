using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>The ground of a scene, as functions of x and z. Distances are signed: negative inside. Thread-safe.</summary>
sealed class Terrain
{
    /// <summary>All water of a scene has this height; level ground has 0.</summary>
    public const float WaterLevel = -0.2f;

    // Larger distances are clamped to these.
    const float Reach = 5, BoundaryReach = 16;
    const float BedDepth = 0.45f, DryMargin = 0.25f, BankWidth = 7;

    readonly ScalarField shore, path, clearing, boundary, relief;

    public Terrain(TerrainFeatures features)
    {
        Features = features;
        shore = DistanceField(features.Waters, cellsPerMetre: 4);
        shore.Update(Extent, static (point, distance) =>
            distance > Reach - 1 ? distance : distance + (0.6f * (Noise.Fractal((point * 0.7f) + new Vector2(50), 3) - 0.5f)));
        path = DistanceField(features.Paths, cellsPerMetre: 4);
        clearing = DistanceField(features.Clearings, cellsPerMetre: 1);
        boundary = DistanceField([.. features.Paths, .. features.Clearings], cellsPerMetre: 1, features.Verge + BoundaryReach);
        boundary.Update(Extent, (_, distance) => distance - features.Verge);
        relief = new ScalarField(Extent, cellsPerMetre: 1);
        relief.Update(Extent, (point, _) => Relief(point));
    }

    public TerrainFeatures Features { get; }

    public Rect Extent => Features.Extent;

    public float ShoreDistance(Vector2 point) => shore[point];

    public float PathDistance(Vector2 point) => path[point];

    public float ClearingDistance(Vector2 point) => clearing[point];

    public float BoundaryDistance(Vector2 point) => boundary[point];

    /// <summary>The ground reaches <see cref="WaterLevel"/> where the shore distance is 0.</summary>
    public float Height(Vector2 point)
    {
        var distance = shore[point];
        return (relief[point] * Noise.Smoothstep(0.3f, 3.5f, distance)) - (BedDepth * Noise.Smoothstep(0.42f, -0.48f, distance));
    }

    /// <summary>The point on the ground, or on the water above it.</summary>
    public Vector3 Surface(Vector2 point) => point.AtHeight(shore[point] < 0 ? WaterLevel : Height(point));

    /// <summary>True for dry ground inside the boundary. Objects are not considered.</summary>
    public bool IsWalkable(Vector2 point) => boundary[point] < 0 && shore[point] > DryMargin;

    /// <summary>How deep the grass is, roughly 0 to 1. The ground shader cuts this into washes.</summary>
    public float Grass(Vector2 point)
    {
        var fromPath = path[point];
        var growth = (0.85f * Noise.Fractal((point * 0.35f) + new Vector2(11, 70))) + Bump.Sum(Features.Washes, point);
        growth += (0.15f * Noise.Smoothstep(-0.2f, 3, fromPath)) + (0.12f * Noise.Smoothstep(1.2f, 0, shore[point]));
        growth += Features.OuterWash * Noise.Smoothstep(-0.4f, 0.6f, boundary[point]);
        return growth * Noise.Smoothstep(-0.75f, 0.35f, fromPath);
    }

    ScalarField DistanceField(List<Course> courses, float cellsPerMetre, float reach = Reach)
    {
        var field = new ScalarField(Extent, cellsPerMetre, reach);
        foreach (var leg in courses.SelectMany(static course => course.Legs))
        {
            field.Update(leg.Bounds.Grown(reach), (point, nearest) => Math.Min(nearest, leg.Distance(point)));
        }
        // Rounds the corners where two courses meet.
        field.Blur(1);
        return field;
    }

    float Relief(Vector2 point)
    {
        var roughness = Noise.Smoothstep(0.5f, Reach, Math.Min(path[point], clearing[point]));
        var swell = 0.7f * (Noise.Fractal((point * 0.2f) + new Vector2(30), 2) - 0.35f);
        var bank = Features.BankHeight * Noise.Smoothstep(0, BankWidth, boundary[point]);
        return Bump.Sum(Features.Hills, point) + (swell * roughness) + bank;
    }
}
