using System.Numerics;
using System.Runtime.InteropServices;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A vertex of a generated mesh. The ink shaders read the outline width from the colour's alpha.</summary>
record struct ShapeVertex(Vector3 Position, Color Color)
{
    /// <summary>The relative outline width that an alpha of 1 stands for.</summary>
    public const float MaxOutline = 2.5f;

    public Vector3 Normal { get; set; }
    public Vector2 Uv { get; set; }
    public Vector2 Uv2 { get; set; }
    public BoneWeight Weight { get; set; }
}

/// <summary>Collects the vertices and triangles of one submesh. Clockwise triangles face the viewer.</summary>
sealed class MeshBuilder
{
    // Vertices closer than a third of a millimetre share their normal.
    const float WeldCellsPerMetre = 3000;

    public List<ShapeVertex> Vertices { get; } = [];

    public List<int> Triangles { get; } = [];

    /// <summary>For <see cref="Mesh.DistantSubmeshes"/>; empty for none.</summary>
    public List<int> DistantTriangles { get; } = [];

    /// <summary>Returns the content of a ".mesh" source with a submesh for each builder.</summary>
    public static byte[] Write(params IEnumerable<MeshBuilder> builders)
    {
        var submeshes = builders.ToList();
        var vertices = submeshes.SelectMany(static submesh => submesh.Vertices).ToList();
        var mesh = new Mesh
        {
            Vertices = [.. vertices.Select(static vertex => vertex.Position)],
            Colors = [.. vertices.Select(static vertex => (Color32)vertex.Color)],
            Normals = Channel(static vertex => vertex.Normal),
            Uv = Channel(static vertex => vertex.Uv),
            Uv2 = Channel(static vertex => vertex.Uv2),
            Weights = Channel(static vertex => vertex.Weight),
        };
        var isReduced = submeshes.TrueForAll(static submesh => submesh.DistantTriangles.Count > 0);
        var first = 0;
        foreach (var submesh in submeshes)
        {
            mesh.Submeshes.Add([.. submesh.Triangles.Select(index => index + first)]);
            if (isReduced) mesh.DistantSubmeshes.Add([.. submesh.DistantTriangles.Select(index => index + first)]);
            first += submesh.Vertices.Count;
        }
        mesh.MarkChanged();
        return MeshFormat.Write(mesh);

        // A channel that no vertex uses is left out.
        T[] Channel<T>(Func<ShapeVertex, T> select) where T : struct, IEquatable<T> =>
            vertices.TrueForAll(vertex => select(vertex).Equals(default)) ? [] : [.. vertices.Select(select)];
    }

    /// <summary>Adds a surface of quads. It faces a viewer who sees columns run to the right and rows upwards.</summary>
    /// <param name="vertexAt">Takes the column, 0 to <paramref name="columns"/> inclusive, and the row likewise.</param>
    public void AddGrid(int columns, int rows, Func<int, int, ShapeVertex> vertexAt)
    {
        for (var row = 0; row <= rows; row++)
        {
            for (var column = 0; column <= columns; column++)
            {
                var upperRight = Vertices.Count;
                Vertices.Add(vertexAt(column, row));
                if (row == 0 || column == 0) continue;
                var lowerRight = upperRight - columns - 1;
                Triangles.AddRange([lowerRight - 1, upperRight - 1, upperRight, upperRight, lowerRight, lowerRight - 1]);
            }
        }
    }

    public void Append(MeshBuilder other) => Append(other, Matrix4x4.Identity);

    /// <param name="transform">If it mirrors, the triangles are reversed so that they still face outwards.</param>
    public void Append(MeshBuilder other, Matrix4x4 transform)
    {
        var first = Vertices.Count;
        Matrix4x4.Invert(transform, out var inverse);
        var normalMatrix = Matrix4x4.Transpose(inverse);
        Vertices.AddRange(other.Vertices.Select(vertex => vertex with
        {
            Position = Vector3.Transform(vertex.Position, transform),
            Normal = Vector3.TransformNormal(vertex.Normal, normalMatrix).Normalized(),
        }));
        Triangles.AddRange(Moved(other.Triangles));
        DistantTriangles.AddRange(Moved(other.DistantTriangles));

        IEnumerable<int> Moved(List<int> triangles)
        {
            var indices = triangles.Select(index => index + first);
            return transform.GetDeterminant() < 0 ? indices.Reverse() : indices;
        }
    }

    /// <summary>Sets angle-weighted normals that are smooth across seams, so that an outline hull has no gaps.</summary>
    public void SmoothNormals()
    {
        var vertices = CollectionsMarshal.AsSpan(Vertices);
        var sums = new Dictionary<Vector3, Vector3>();
        for (var i = 0; i < Triangles.Count; i++)
        {
            var triangle = i - (i % 3);
            var corner = vertices[Triangles[i]].Position;
            var toNext = vertices[Triangles[triangle + ((i + 1) % 3)]].Position - corner;
            var toPrevious = vertices[Triangles[triangle + ((i + 2) % 3)]].Position - corner;
            var normal = Vector3.Cross(toNext, toPrevious);
            if (normal.LengthSquared() < 1e-18f) continue;
            var cell = WeldCell(corner);
            sums[cell] = sums.GetValueOrDefault(cell) + (normal.Normalized() * toNext.AngleTo(toPrevious));
        }
        foreach (ref var vertex in vertices) vertex.Normal = sums.GetValueOrDefault(WeldCell(vertex.Position)).Normalized();
    }

    // The odd offset keeps round coordinates away from the borders of the cells.
    static Vector3 WeldCell(Vector3 position) => Vector3.Round((position * WeldCellsPerMetre) + new Vector3(0.137f));
}
