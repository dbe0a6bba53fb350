using System.Numerics;

namespace Vorn.Engine;

/// <summary>Renders a mesh at its object's transform. Each submesh uses the material with the same index.</summary>
public sealed class MeshRenderer : Component
{
    const string InstanceSuffix = " (Instance)";

    Material?[] materials = [];
    bool ownMaterials;
    Mesh? mesh;
    (Vector3 Min, Vector3 Max) bounds;
    (int Transform, int Mesh) boundsVersion;

    [Saved]
    public Mesh? Mesh
    {
        get => mesh;
        set => (mesh, boundsVersion) = (value, default);
    }

    /// <summary>The materials, possibly shared with other renderers. Assign the array again to replace an element.</summary>
    [Saved]
    public Material?[] SharedMaterials
    {
        get => materials;
        set => (materials, ownMaterials) = (value, false);
    }

    /// <summary>This renderer's own copies of the materials, created on first access.</summary>
    public Material?[] Materials
    {
        get
        {
            if (!ownMaterials) SharedMaterials = Array.ConvertAll(materials, Instantiate);
            ownMaterials = true;
            return materials;
        }
    }

    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set => SharedMaterials = [value, .. materials.Skip(1)];
    }

    public Material? Material => materials.Length > 0 ? Materials[0] : null;

    /// <summary>Transparent meshes with a higher value are drawn on top.</summary>
    [Saved] public int SortingOrder { get; set; }

    // The next four settings are stored only; rendering ignores them.
    [Saved] public bool CastsShadow { get; set; } = true;
    [Saved] public bool ReceivesShadow { get; set; } = true;
    [Saved] public bool UsesProbes { get; set; }
    [Saved] public bool WritesMotion { get; set; }

    /// <summary>The axis-aligned bounds in world space.</summary>
    public (Vector3 Min, Vector3 Max) Bounds
    {
        get
        {
            if (!mesh.Exists()) return (Transform.Position, Transform.Position);
            // Read the matrix first: a transform's version advances only when it changes after being read.
            var toWorld = Transform.LocalToWorld;
            var version = (Transform.Version + 1, mesh.Version);
            if (version != boundsVersion) (bounds, boundsVersion) = (Aabb.Transform(mesh.Bounds, toWorld), version);
            return bounds;
        }
    }

    protected internal override void OnEnabled() => App.RenderPipeline.Meshes.Add(this);

    protected internal override void OnDisabled() => App.RenderPipeline.Meshes.Remove(this);

    static Material? Instantiate(Material? shared)
    {
        if (shared == null) return null;
        var name = shared.Name.EndsWith(InstanceSuffix, StringComparison.Ordinal) ? shared.Name : shared.Name + InstanceSuffix;
        return new Material(shared) { Name = name };
    }
}
