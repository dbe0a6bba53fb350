using System.Numerics;
using Vorn.Navigation;

namespace Vorn.Server;

/// <summary>Where creatures can stand and walk on a map: the same navigation mesh as the client's.</summary>
sealed class Ground : IDisposable
{
    /// <summary>How far a position may lie beside the mesh, and above or below it, and still count as on it.</summary>
    const float SideTolerance = 0.5f, HeightTolerance = 1.5f;

    readonly NavMeshQuery query;

    public Ground(NavMeshSerializer navigation)
    {
        using var mesh = navigation.Reconstitute();
        query = new NavMeshQuery(mesh);
    }

    /// <summary>Returns the nearest point of the mesh within about 2 m; else null.</summary>
    public Vector3? Nearest(Vector3 position) => query.FindNearest(position);

    /// <summary>Returns the position moved onto the mesh; null if it is off the mesh or not a number.</summary>
    public Vector3? Snap(Vector3 position) =>
        Nearest(position) is { } found && found.DistanceTo(position) <= SideTolerance &&
        MathF.Abs(found.Y - position.Y) <= HeightTolerance ? found : null;

    /// <inheritdoc cref="NavMeshMovement.FindCompletePath"/>
    public ReadOnlySpan<Vector3> FindPath(Vector3 start, Vector3 end) => query.FindCompletePath(start, end);

    /// <inheritdoc cref="NavMeshMovement.WalkingDistance"/>
    public float WalkingDistance(Vector3 start, Vector3 end) => query.WalkingDistance(start, end);

    /// <inheritdoc cref="NavMeshMovement.Slide"/>
    public Vector3 Slide(Vector3 start, Vector3 goal) => query.Slide(start, goal);

    /// <inheritdoc cref="NavMeshMovement.FindLanding"/>
    public Vector3 FindLanding(Vector3 start, Vector3 goal) => query.FindLanding(start, goal);

    /// <summary>Returns a point in the circle that can be walked to from its centre; the centre if none is found.</summary>
    public Vector3 RandomPoint(Vector3 center, float radius, Random random)
    {
        const int Attempts = 8;
        for (var i = 0; i < Attempts; i++)
        {
            var offset = Vectors.FromYaw(random.NextSingle() * 360) * radius * MathF.Sqrt(random.NextSingle());
            if (Nearest(center + offset) is { } point && !FindPath(center, point).IsEmpty) return point;
        }
        return center;
    }

    public void Dispose() => query.Dispose();
}
