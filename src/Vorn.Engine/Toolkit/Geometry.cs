using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>The vertices and indices of one graphic. The buffers are reused so that rebuilds do not allocate.</summary>
public sealed class Geometry
{
    readonly List<Vertex> vertices = [];
    readonly List<int> triangles = [];

    public Span<Vertex> Vertices => CollectionsMarshal.AsSpan(vertices);

    public Span<int> Triangles => CollectionsMarshal.AsSpan(triangles);

    /// <summary>
    /// If set, the geometry is shifted so that this local point lands on a whole screen pixel. This keeps pixel-exact content
    /// such as text sharp wherever the graphic is moved.
    /// </summary>
    public Vector2? PixelPoint { get; set; }

    public void Clear()
    {
        vertices.Clear();
        triangles.Clear();
        PixelPoint = null;
    }

    public void Add(Vertex vertex) => vertices.Add(vertex);

    public void AddTriangle(int a, int b, int c)
    {
        triangles.Add(a);
        triangles.Add(b);
        triangles.Add(c);
    }

    /// <summary>The vertices must be in clockwise order.</summary>
    public void AddQuad(in Vertex a, in Vertex b, in Vertex c, in Vertex d)
    {
        var first = vertices.Count;
        vertices.Add(a);
        vertices.Add(b);
        vertices.Add(c);
        vertices.Add(d);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    public void AddQuad(Rect area, Rect uv, Color32 color) => AddQuad(
        Corner(area.X, area.Top, uv.X, uv.Top, color), Corner(area.Right, area.Top, uv.Right, uv.Top, color),
        Corner(area.Right, area.Y, uv.Right, uv.Y, color), Corner(area.X, area.Y, uv.X, uv.Y, color));

    /// <summary>Appends another geometry, transformed to world space.</summary>
    /// <param name="baseVertex">The base vertex that the appended indices are relative to.</param>
    internal void Append(Geometry other, in Matrix4x4 toWorld, int baseVertex)
    {
        var (vertexCount, triangleCount) = (vertices.Count, triangles.Count);
        CollectionsMarshal.SetCount(vertices, vertexCount + other.vertices.Count);
        CollectionsMarshal.SetCount(triangles, triangleCount + other.triangles.Count);

        var target = Vertices[vertexCount..];
        var source = other.Vertices;
        // Vector3.Transform would reload the matrix for each vertex, which takes twice as long.
        var (x, y, z, offset) = (toWorld.X.AsVector3(), toWorld.Y.AsVector3(), toWorld.Z.AsVector3(), toWorld.Translation);
        for (var i = 0; i < target.Length; i++)
        {
            ref var from = ref source[i];
            var position = (x * from.Position.X) + (y * from.Position.Y) + (z * from.Position.Z) + offset;
            target[i] = new Vertex(position, from.Uv, from.Color);
        }

        var added = Triangles[triangleCount..];
        var corners = other.Triangles;
        for (var i = 0; i < added.Length; i++) added[i] = corners[i] + vertexCount - baseVertex;
    }

    /// <summary>Returns the matrix shifted so that <see cref="PixelPoint"/> lands on the nearest whole pixel.</summary>
    internal Matrix4x4 SnapToPixels(Matrix4x4 toWorld)
    {
        if (PixelPoint is not { } point) return toWorld;
        var onScreen = Vector3.Transform(new Vector3(point, 0), toWorld).Xy();
        toWorld.Translation += new Vector3(Vector2.Round(onScreen) - onScreen, 0);
        return toWorld;
    }

    /// <summary>Returns the axis-aligned bounds of the vertices, or null if there are none.</summary>
    internal Rect? FindBounds()
    {
        if (vertices.Count == 0) return null;
        var (min, max) = (vertices[0].Position, vertices[0].Position);
        foreach (ref var vertex in Vertices)
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
        }
        return Rect.Between(min.Xy(), max.Xy());
    }

    static Vertex Corner(float x, float y, float u, float v, Color32 color) =>
        new(new Vector3(x, y, 0), new Vector2(u, v), color);
}
