using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// Renders a mesh deformed by the <see cref="Engine.Skeleton"/> on the same object or the nearest ancestor. The mesh is in the
/// space of the skeleton's object, and its weights index the skeleton's bones. Without either it is drawn undeformed.
/// </summary>
public sealed class SkinnedMeshRenderer : Renderer
{
    Skeleton? skeleton;

    [Saved] public Mesh? Mesh { get; set; }

    public Skeleton? Skeleton => skeleton.Exists() ? skeleton : skeleton = FindSkeleton();

    /// <summary>Holds any ordinary pose, so that culling needs no bone but the first.</summary>
    public override (Vector3 Min, Vector3 Max) Bounds
    {
        get
        {
            if (!Mesh.Exists()) return (Transform.Position, Transform.Position);
            return Skeleton?.BoundsOfAnyPose(Mesh.Bounds) ?? Aabb.Transform(Mesh.Bounds, Transform.LocalToWorld);
        }
    }

    internal override bool HasContent => Mesh.CanDraw(Mesh);

    internal override bool IsLoading => Mesh is { Ready: false };

    internal override void Submit(DrawList draws)
    {
        var bones = Mesh!.Weights.Length > 0 ? Skeleton?.UpdatePalette() : null;
        draws.AddMesh(Mesh, (Skeleton?.Transform ?? Transform).LocalToWorld, SharedMaterials, bones);
    }

    protected internal override void OnEnabled()
    {
        // A pooled object may have moved to another skeleton.
        skeleton = null;
        base.OnEnabled();
    }

    Skeleton? FindSkeleton()
    {
        for (var node = Transform; node != null; node = node.Parent)
        {
            if (node.Object.Get<Skeleton>() is { } found) return found;
        }
        return null;
    }
}
