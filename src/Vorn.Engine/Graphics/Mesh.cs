using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Vorn.Engine;

/// <summary>The bones that influence a vertex, and their weights.</summary>
public readonly record struct BoneWeight(int Bone0, int Bone1, int Bone2, int Bone3, Vector4 Weights);

/// <summary>A triangle mesh with clockwise front faces. Call <see cref="MarkChanged"/> after writing to its arrays.</summary>
public sealed class Mesh : Asset
{
    MeshArrays arrays = new();
    Task<MeshArrays>? loading;

    /// <summary>Assigning an array also updates the <see cref="Bounds"/>, by which the mesh is culled.</summary>
    public Vector3[] Vertices
    {
        get => Arrays.Vertices;
        set
        {
            Arrays.Vertices = value;
            MarkChanged();
        }
    }

    public Vector3[] Normals
    {
        get => Arrays.Normals;
        set => Arrays.Normals = value;
    }

    public Vector2[] Uv
    {
        get => Arrays.Uv;
        set => Arrays.Uv = value;
    }

    /// <summary>Lightmap coordinates.</summary>
    public Vector2[] Uv2
    {
        get => Arrays.Uv2;
        set => Arrays.Uv2 = value;
    }

    public Color32[] Colors
    {
        get => Arrays.Colors;
        set => Arrays.Colors = value;
    }

    public BoneWeight[] Weights
    {
        get => Arrays.Weights;
        set => Arrays.Weights = value;
    }

    /// <summary>One index list per material, with three vertex indices per triangle.</summary>
    public List<int[]> Submeshes => Arrays.Submeshes;

    /// <summary>
    /// Replaces <see cref="Submeshes"/> where the mesh is small on the screen: fewer triangles, over the same vertices. Empty
    /// for a mesh that is always drawn in full.
    /// </summary>
    public List<int[]> DistantSubmeshes => Arrays.DistantSubmeshes;

    /// <summary>Hints to the device that the mesh is updated often.</summary>
    public bool Dynamic { get; set; }

    /// <summary>The axis-aligned bounds in local space.</summary>
    public (Vector3 Min, Vector3 Max) Bounds => Arrays.Bounds;

    /// <summary>False while a worker thread loads the mesh. Until then it isn't drawn, and accessing its data blocks.</summary>
    public bool Ready => loading is null or { IsCompleted: true };

    internal int Version { get; private set; }

    /// <summary>True for a mesh loaded from a file: its GPU upload may be postponed by a few frames.</summary>
    internal bool AllowsDeferredUpload { get; private init; }

    MeshArrays Arrays
    {
        get
        {
            if (loading is not { } task) return arrays;
            // A load failure is thrown once; after that the mesh is empty.
            loading = null;
            return arrays = task.GetAwaiter().GetResult();
        }
    }

    public void MarkChanged()
    {
        Version++;
        Arrays.RecalculateBounds();
    }

    internal static bool CanDraw([NotNullWhen(true)] Mesh? mesh) => mesh.Exists() && mesh.Ready;

    internal static Mesh FromTask(Task<MeshArrays> loading) =>
        new() { loading = loading, AllowsDeferredUpload = true, Version = 1 };

    /// <summary>Combines the first submesh of each part into one mesh. The parts must use the same bone indices.</summary>
    /// <param name="merge">Produces a single submesh, for parts that share a material.</param>
    public static Mesh Combine(IReadOnlyList<Mesh> parts, bool merge)
    {
        T[] Join<T>(Func<Mesh, T[]> values, T missing) => parts.All(part => values(part).Length == 0)
            ? []
            : [.. parts.SelectMany(part =>
                values(part).Length > 0 ? values(part) : Enumerable.Repeat(missing, part.Vertices.Length))];

        var combined = new Mesh
        {
            Vertices = Join(static part => part.Vertices, default),
            Normals = Join(static part => part.Normals, default),
            Uv = Join(static part => part.Uv, default),
            Uv2 = Join(static part => part.Uv2, default),
            Colors = Join(static part => part.Colors, (Color32)Color.White),
            Weights = Join(static part => part.Weights, default),
        };
        combined.Submeshes.AddRange(JoinTriangles(parts, merge, static part => part.Submeshes));
        if (parts.Any(static part => part.DistantSubmeshes.Count > 0))
        {
            combined.DistantSubmeshes.AddRange(JoinTriangles(
                parts, merge, static part => part.DistantSubmeshes.Count > 0 ? part.DistantSubmeshes : part.Submeshes));
        }
        combined.MarkChanged();
        return combined;
    }

    /// <summary>Computes normals from the triangles, averaged at shared vertices.</summary>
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
        MarkChanged();
    }

    static IEnumerable<int[]> JoinTriangles(IReadOnlyList<Mesh> parts, bool merge, Func<Mesh, List<int[]>> submeshesOf)
    {
        var (joined, first) = (new List<int[]>(), 0);
        foreach (var part in parts)
        {
            var (submeshes, offset) = (submeshesOf(part), first);
            joined.Add(submeshes.Count > 0 ? Array.ConvertAll(submeshes[0], vertex => vertex + offset) : []);
            first += part.Vertices.Length;
        }
        return merge ? [[.. joined.SelectMany(static triangles => triangles)]] : joined;
    }
}

/// <summary>A mesh's vertex and index data, separate so that a worker thread can build it.</summary>
sealed class MeshArrays
{
    public Vector3[] Vertices = [], Normals = [];
    public Vector2[] Uv = [], Uv2 = [];
    public Color32[] Colors = [];
    public BoneWeight[] Weights = [];

    public List<int[]> Submeshes { get; } = [];

    public List<int[]> DistantSubmeshes { get; } = [];

    public (Vector3 Min, Vector3 Max) Bounds { get; private set; }

    public void RecalculateBounds()
    {
        if (Vertices.Length == 0)
        {
            Bounds = default;
            return;
        }
        var (min, max) = (Vertices[0], Vertices[0]);
        foreach (var vertex in Vertices)
        {
            min = Vector3.Min(min, vertex);
            max = Vector3.Max(max, vertex);
        }
        Bounds = (min, max);
    }
}
