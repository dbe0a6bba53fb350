using System.Numerics;

namespace Vorn.Engine;

/// <summary>Draws a mesh on a canvas unchanged, ignoring the size of its node.</summary>
public class MeshGraphic : Graphic
{
    Mesh? mesh;

    /// <summary>Assign it again after modifying the mesh.</summary>
    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            MarkVerticesDirty();
        }
    }

    protected override void Populate(Geometry into)
    {
        if (!mesh.Exists()) return;
        Color32 tint = Color;
        for (var i = 0; i < mesh.Vertices.Length; i++)
        {
            into.Add(new Vertex(mesh.Vertices[i], i < mesh.Uv.Length ? mesh.Uv[i] : Vector2.Zero, tint));
        }
        foreach (var triangles in mesh.Submeshes)
        {
            for (var i = 0; i + 2 < triangles.Length; i += 3) into.AddTriangle(triangles[i], triangles[i + 1], triangles[i + 2]);
        }
    }
}
