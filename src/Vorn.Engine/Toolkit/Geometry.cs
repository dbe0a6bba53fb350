using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>The corners and triangles of one graphic, kept between rebuilds so that these make no garbage.</summary>
public sealed class Geometry
{
    readonly List<Vertex> vertices = [];
    readonly List<int> triangles = [];

    public Span<Vertex> Vertices => CollectionsMarshal.AsSpan(vertices);

    public Span<int> Triangles => CollectionsMarshal.AsSpan(triangles);

    public void Clear()
    {
        vertices.Clear();
        triangles.Clear();
    }

    public void Add(Vertex vertex) => vertices.Add(vertex);

    public void AddTriangle(int a, int b, int c)
    {
        triangles.Add(a);
        triangles.Add(b);
        triangles.Add(c);
    }

    /// <summary>Four corners, clockwise.</summary>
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

    /// <summary>Three corners a triangle, none shared.</summary>
    public void AddTriangleList(ReadOnlySpan<Vertex> corners)
    {
        foreach (var corner in corners)
        {
            triangles.Add(vertices.Count);
            vertices.Add(corner);
        }
    }

    /// <summary>Adds the corners of all triangles to a list, three a triangle.</summary>
    public void CopyTriangleList(List<Vertex> into)
    {
        foreach (var corner in triangles) into.Add(vertices[corner]);
    }

    static Vertex Corner(float x, float y, float u, float v, Color32 color) => new(new Vector3(x, y, 0), new Vector2(u, v), color);
}
