using System.Numerics;
using Vorn.Navigation;

namespace Vorn.Server;

/// <summary>Where creatures can stand and walk on a map: the same navigation mesh as the client's.</summary>
sealed class Ground : IDisposable
{
    /// <summary>How far a position may lie beside the mesh, and above or below it, and still count as on it.</summary>
    const float SideTolerance = 0.5f, HeightTolerance = 1.5f;

    /// <summary>Less than the narrowest obstacle, so that a slide never steps across one.</summary>
    const float SlideStep = 0.2f;

    const float MaxSlide = 150;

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

    /// <summary>Returns the corners after the start, valid until the next query. Empty if the end can't be reached.</summary>
    public ReadOnlySpan<Vector3> FindPath(Vector3 start, Vector3 end) => query.FindPath(start, end) switch
    {
        [.., var last] when last.DistanceTo(end) > SideTolerance => [],
        { Length: > 1 } corners => corners[1..],
        var corners => corners,
    };

    /// <summary>Returns the length of the shortest walk; infinity if there is none.</summary>
    public float WalkingDistance(Vector3 start, Vector3 end)
    {
        var corners = FindPath(start, end);
        var length = corners.IsEmpty ? float.PositiveInfinity : 0;
        foreach (var corner in corners) (length, start) = (length + start.DistanceTo(corner), corner);
        return length;
    }

    /// <summary>Returns where a creature ends up that heads straight for the goal and slides along obstacles.</summary>
    public Vector3 Slide(Vector3 start, Vector3 goal)
    {
        var distance = start.DistanceTo(goal);
        var length = MathF.Min(distance, MaxSlide);
        var steps = (int)MathF.Ceiling(length / SlideStep);
        var step = (goal - start).Horizontal() * (length / distance / steps);
        for (var i = 0; i < steps && Nearest(start + step) is { } next; i++) start = next;
        return start;
    }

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
