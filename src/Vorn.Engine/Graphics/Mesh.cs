using System.Numerics;

namespace Vorn.Engine;

/// <summary>Which bones move a vertex, and how much each.</summary>
public readonly record struct BoneWeight(int Bone0, int Bone1, int Bone2, int Bone3, Vector4 Weights);

/// <summary>Triangles; clockwise ones face the viewer. Call <see cref="Changed"/> after writing to its arrays.</summary>
public sealed class Mesh : Asset
{
    public Vector3[] Vertices { get; set; } = [];
    public Vector3[] Normals { get; set; } = [];
    public Vector2[] Uv { get; set; } = [];

    /// <summary>Places in the lightmap.</summary>
    public Vector2[] Uv2 { get; set; } = [];
    public Color32[] Colors { get; set; } = [];
    public BoneWeight[] Weights { get; set; } = [];

    /// <summary>Three vertex numbers a triangle, one list for each material.</summary>
    public List<int[]> Submeshes { get; } = [];

    /// <summary>A hint that it changes in many frames.</summary>
    public bool Dynamic { get; set; }

    /// <summary>The box around all vertices: its lowest and its highest corner.</summary>
    public (Vector3 Min, Vector3 Max) Bounds { get; private set; }

    internal int Stamp { get; private set; }

    public void Changed()
    {
        Stamp++;
        if (Vertices.Length == 0)
        {
            Bounds = default;
            return;
        }
        var (min, max) = (Vertices[0], Vertices[0]);
        foreach (var vertex in Vertices) (min, max) = (Vector3.Min(min, vertex), Vector3.Max(max, vertex));
        Bounds = (min, max);
    }

    public void Clear()
    {
        Vertices = Normals = [];
        Uv = Uv2 = [];
        Colors = [];
        Weights = [];
        Submeshes.Clear();
        Changed();
    }

    /// <summary>Normals from the triangles, smooth where these share a vertex.</summary>
    public void RecalculateNormals()
    {
        var normals = new Vector3[Vertices.Length];
        foreach (var triangles in Submeshes)
        {
            for (var i = 0; i + 2 < triangles.Length; i += 3)
            {
                var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
                var normal = Vector3.Cross(Vertices[b] - Vertices[a], Vertices[c] - Vertices[a]);
                normals[a] += normal;
                normals[b] += normal;
                normals[c] += normal;
            }
        }
        for (var i = 0; i < normals.Length; i++) normals[i] = normals[i].Normalized();
        Normals = normals;
        Changed();
    }
}
