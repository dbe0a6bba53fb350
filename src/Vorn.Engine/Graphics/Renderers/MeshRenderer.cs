using System.Numerics;

namespace Vorn.Engine;

/// <summary>Renders a mesh at its object's transform. Each submesh uses the material with the same index.</summary>
public sealed class MeshRenderer : Renderer
{
    Mesh? mesh;
    (Vector3 Min, Vector3 Max) bounds;
    (int Transform, int Mesh) boundsVersion;

    [Saved]
    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            boundsVersion = default;
        }
    }

    public override (Vector3 Min, Vector3 Max) Bounds
    {
        get
        {
            if (!mesh.Exists()) return (Transform.Position, Transform.Position);
            // Computing the bounds reads the matrix, after which the transform's next change advances its version.
            var version = (Transform.Version + 1, mesh.Version);
            if (version != boundsVersion)
            {
                bounds = Aabb.Transform(mesh.Bounds, Transform.LocalToWorld);
                boundsVersion = version;
            }
            return bounds;
        }
    }

    internal override bool HasContent => Mesh.CanDraw(mesh);

    internal override bool IsLoading => mesh is { Ready: false };

    internal override void Submit(DrawList draws) => draws.AddMesh(mesh!, Transform.LocalToWorld, SharedMaterials);
}
