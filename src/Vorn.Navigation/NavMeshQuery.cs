using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Navigation;

/// <summary>
/// Finds points and paths on a mesh without allocating. Not thread-safe, but several queries may share a mesh. A position that
/// is not a number is treated like any other that is off the mesh.
/// </summary>
public sealed class NavMeshQuery : SafeHandle
{
    const int MaxNodes = 2048, MaxCorners = 512;

    /// <summary>Half the size of the box in which a point is matched to the mesh.</summary>
    static readonly Vector3 NearbyBox = new(2, 4, 2), VerticalBox = new(0.1f, 100, 0.1f);

    readonly NavMesh? mesh;
    readonly Vector3[] corners = new Vector3[MaxCorners];

    /// <summary>Keeps the mesh alive, so the caller may dispose of the mesh at once.</summary>
    public NavMeshQuery(NavMesh mesh) : base(0, ownsHandle: true)
    {
        handle = Native.CreateQuery(mesh, MaxNodes);
        if (IsInvalid) throw new InsufficientMemoryException();
        var isReferenced = false;
        mesh.DangerousAddRef(ref isReferenced);
        this.mesh = mesh;
    }

    public override bool IsInvalid => handle == 0;

    /// <summary>Returns the nearest point of the mesh, searching 2 m to each side and 4 m up and down; else null.</summary>
    public Vector3? FindNearest(Vector3 point) => Find(point, NearbyBox);

    /// <summary>Returns the point of the mesh up to 100 m above or below; else null.</summary>
    public Vector3? FindVertically(Vector3 point) => Find(point, VerticalBox);

    /// <summary>
    /// Returns the corners of the path, beginning with the start; valid until the next call. Empty if either end is not near
    /// the mesh. If the end is unreachable, the path stops as close to it as possible.
    /// </summary>
    public ReadOnlySpan<Vector3> FindPath(Vector3 start, Vector3 end)
    {
        if (!MeshValidator.IsInRange(start) || !MeshValidator.IsInRange(end)) return [];
        return corners.AsSpan(0, Native.FindPath(this, start, end, NearbyBox, corners, MaxCorners));
    }

    protected override bool ReleaseHandle()
    {
        Native.FreeQuery(handle);
        mesh?.DangerousRelease();
        return true;
    }

    Vector3? Find(Vector3 point, Vector3 box) =>
        MeshValidator.IsInRange(point) && Native.FindNearest(this, point, box, out var nearest) != 0 ? nearest : null;
}
