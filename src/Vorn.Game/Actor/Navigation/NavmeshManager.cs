using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Vorn.Navigation;

namespace Vorn.Core;

/// <summary>Holds the current scene's navigation mesh. Without a mesh, queries return zero or an empty path.</summary>
[SuppressMessage("Design", "CA1001", Justification = "DestroyNavRes disposes of the query.")]
public sealed class NavmeshManager
{
    NavMeshQuery? _navMeshQuery;
    MapAsset? navRes;
    Vector3 localNearestPt;

    public static NavmeshManager Instance => Shared.Of<NavmeshManager>();

    /// <summary>True from a request until there is a mesh.</summary>
    internal bool IsAwaitingMesh => navRes != null && _navMeshQuery == null;

    /// <inheritdoc cref="AbstractLoadFactory.Failure"/>
    internal string? Failure =>
        IsAwaitingMesh && navRes!.HasEnded ? $"The navigation mesh '{navRes.Path}' is missing or broken." : null;

    /// <summary>The previous mesh stays in use until the new one has loaded.</summary>
    public void LoadNavRes(string name)
    {
        navRes?.Release();
        navRes = new MapAsset(PathManager.NavmeshRelatePath(name));
        navRes.Request(NavFinish);
    }

    public void NavFinish(string name, object? asset)
    {
        if (asset is not NavmeshVOData data) return;
        using var mesh = data.serializer.Reconstitute();
        InitializeQuery(mesh);
    }

    public void InitializeQuery(NavMesh mesh)
    {
        _navMeshQuery?.Dispose();
        _navMeshQuery = new NavMeshQuery(mesh);
    }

    public void DestroyNavRes()
    {
        navRes?.Release();
        navRes = null;
        _navMeshQuery?.Dispose();
        _navMeshQuery = null;
    }

    /// <summary>Returns the nearest point of the mesh. With no mesh nearby, returns the last point any search found.</summary>
    public Vector3 FindNearestPt(Vector3 point) =>
        _navMeshQuery == null ? Vector3.Zero : Remember(_navMeshQuery.FindNearest(point)) ?? localNearestPt;

    /// <summary>Returns the point of the mesh straight above or below, or zero if there is no ground.</summary>
    public Vector3 RayCastHitNavmesh(Vector3 point) => Remember(_navMeshQuery?.FindVertically(point)) ?? Vector3.Zero;

    /// <summary>Returns a new queue of the corners after the start; empty if there is no path.</summary>
    public Queue<Vector3> GeneratePath(Vector3 start, Vector3 end) => new(FindCorners(start, end).ToArray());

    /// <summary>
    /// Like <see cref="GeneratePath"/>, but allocates nothing, and also leads back onto the mesh from a start that is off it. The
    /// span is valid until the next path search.
    /// </summary>
    internal ReadOnlySpan<Vector3> FindRoute(Vector3 start, Vector3 end)
    {
        if (FindCorners(start, end) is { IsEmpty: false } corners) return corners;
        if (_navMeshQuery is not { } query || query.FindNearest(start).HasValue) return [];
        if (query.FindNearest(end) is not { } goal) return [];
        return query.FindPath(query.Slide(goal, start), goal);
    }

    /// <summary>Returns where a leap toward the goal lands; the goal itself if the scene has no mesh.</summary>
    internal Vector3 FindLanding(Vector3 start, Vector3 goal) => _navMeshQuery?.FindLanding(start, goal) ?? goal;

    /// <summary>
    /// Projects a position onto the mesh. A position with no mesh nearby stays as it is, whereas <see cref="FindNearestPt"/>
    /// would return the result of an earlier search, which is where some other actor stands.
    /// </summary>
    internal Vector3 Project(Vector3 point) => FindNearestOrNull(point) ?? point;

    /// <summary>Like <see cref="FindNearestPt"/>, but returns null if there is no mesh nearby.</summary>
    internal Vector3? FindNearestOrNull(Vector3 point) => Remember(_navMeshQuery?.FindNearest(point));

    ReadOnlySpan<Vector3> FindCorners(Vector3 start, Vector3 end) =>
        _navMeshQuery != null && _navMeshQuery.FindPath(start, end) is [_, .. var corners] ? corners : [];

    Vector3? Remember(Vector3? found)
    {
        localNearestPt = found ?? localNearestPt;
        return found;
    }
}
