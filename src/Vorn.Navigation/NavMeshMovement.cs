using System.Numerics;

namespace Vorn.Navigation;

/// <summary>The rules of movement that the client and the server share, so that both predict the same positions.</summary>
public static class NavMeshMovement
{
    /// <summary>A path reaches its end if it stops within this many metres of it.</summary>
    const float EndTolerance = 0.5f;

    /// <summary>Less than the narrowest obstacle, so that a slide never steps across one.</summary>
    const float SlideStep = 0.2f;

    const float MaxSlide = 150;

    /// <summary>A leap passes over an obstacle that adds at most this many metres to a walk.</summary>
    const float MaxDetour = 3;

    /// <summary>Returns the corners after the start, valid until the next query. Empty if the end can't be reached.</summary>
    public static ReadOnlySpan<Vector3> FindCompletePath(this NavMeshQuery query, Vector3 start, Vector3 end) =>
        query.FindPath(start, end) switch
        {
            [.., var last] when Distance(last, end) > EndTolerance => [],
            { Length: > 1 } corners => corners[1..],
            var corners => corners,
        };

    /// <summary>Returns the length of the shortest walk; infinity if there is none.</summary>
    public static float WalkingDistance(this NavMeshQuery query, Vector3 start, Vector3 end)
    {
        var corners = query.FindCompletePath(start, end);
        var length = corners.IsEmpty ? float.PositiveInfinity : 0;
        foreach (var corner in corners)
        {
            length += Distance(start, corner);
            start = corner;
        }
        return length;
    }

    /// <summary>Returns where an actor ends up that heads straight for the goal and slides along obstacles.</summary>
    public static Vector3 Slide(this NavMeshQuery query, Vector3 start, Vector3 goal)
    {
        var distance = Distance(start, goal);
        var length = MathF.Min(distance, MaxSlide);
        var steps = (int)MathF.Ceiling(length / SlideStep);
        var step = (goal - start) with { Y = 0 } * (length / distance / steps);
        for (var i = 0; i < steps && query.FindNearest(start + step) is { } next; i++) start = next;
        return start;
    }

    /// <summary>
    /// Returns where a leap toward the goal lands. A leap that can't pass over an obstacle slides along it. From off the mesh, a
    /// leap leads back onto it or nowhere.
    /// </summary>
    public static Vector3 FindLanding(this NavMeshQuery query, Vector3 start, Vector3 goal)
    {
        var landing = query.FindNearest(goal);
        if (!query.FindNearest(start).HasValue) return landing ?? start;
        return landing is { } ground && query.WalkingDistance(start, ground) <= Distance(start, goal) + MaxDetour
            ? ground
            : query.Slide(start, goal);
    }

    /// <summary>Ignores heights, like all distances of the game's rules.</summary>
    static float Distance(Vector3 from, Vector3 to) => ((to - from) with { Y = 0 }).Length();
}
