using System.Numerics;

namespace Vorn.Engine;

/// <summary>Shows a mesh at the place of its object. Each submesh takes the material of the same number.</summary>
public sealed class MeshRenderer : Component
{
    const string InstanceMark = " (Instance)";

    Material?[] materials = [];
    bool ownMaterials;
    Mesh? mesh;
    (Vector3 Min, Vector3 Max) bounds;
    (int Place, int Mesh) known;

    [Saved]
    public Mesh? Mesh
    {
        get => mesh;
        set => (mesh, known) = (value, default);
    }

    /// <summary>Those of all who use them. Set it anew to exchange one.</summary>
    [Saved]
    public Material?[] SharedMaterials
    {
        get => materials;
        set => (materials, ownMaterials) = (value, false);
    }

    /// <summary>Copies for this renderer alone, made when they are first asked for.</summary>
    public Material?[] Materials
    {
        get
        {
            if (!ownMaterials) SharedMaterials = Array.ConvertAll(materials, CopyForThis);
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

    /// <summary>Among transparent ones, higher ones lie on top.</summary>
    [Saved] public int SortingOrder { get; set; }

    /// <summary>Stored for those who ask, like the three below.</summary>
    [Saved] public bool CastsShadow { get; set; } = true;
    [Saved] public bool ReceivesShadow { get; set; } = true;
    [Saved] public bool UsesProbes { get; set; }
    [Saved] public bool WritesMotion { get; set; }

    /// <summary>The box around it in the world: its lowest and its highest corner.</summary>
    public (Vector3 Min, Vector3 Max) Bounds
    {
        get
        {
            if (!mesh.Exists()) return (Transform.Position, Transform.Position);
            // Reading the place makes the stamp that of the place read.
            var toWorld = Transform.ToWorld;
            var now = (Transform.Stamp + 1, mesh.Stamp);
            if (now != known) (bounds, known) = (Box.Place(mesh.Bounds, toWorld), now);
            return bounds;
        }
    }

    protected internal override void OnEnabled() => App.Renderer.Meshes.Add(this);

    protected internal override void OnDisabled() => App.Renderer.Meshes.Remove(this);

    static Material? CopyForThis(Material? shared)
    {
        if (shared == null) return null;
        var name = shared.Name.EndsWith(InstanceMark, StringComparison.Ordinal) ? shared.Name : shared.Name + InstanceMark;
        return new Material(shared) { Name = name };
    }
}
