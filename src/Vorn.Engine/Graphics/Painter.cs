using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>A corner of a flat picture as the 2D toolkit, texts and the immediate GUI make them.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex(Vector3 position, Vector2 uv, Color32 color)
{
    public Vector3 Position = position;
    public Vector2 Uv = uv;
    public Color32 Color = color;
}

/// <summary>A rectangle anywhere in the world: its middle, and the ways from there to its right and its upper edge.</summary>
public readonly record struct Quad(Vector3 Middle, Vector3 Right, Vector3 Up, Rect Uv, Color32 Color)
{
    /// <summary>Writes the four corners, clockwise from the upper left.</summary>
    internal void CopyTo(ref Vertex corners)
    {
        var (rising, falling) = (Right + Up, Right - Up);
        corners = new Vertex(Middle - falling, new Vector2(Uv.X, Uv.Top), Color);
        Unsafe.Add(ref corners, 1) = new Vertex(Middle + rising, new Vector2(Uv.Right, Uv.Top), Color);
        Unsafe.Add(ref corners, 2) = new Vertex(Middle + falling, new Vector2(Uv.Right, Uv.Y), Color);
        Unsafe.Add(ref corners, 3) = new Vertex(Middle - rising, new Vector2(Uv.X, Uv.Y), Color);
    }
}

/// <summary>
/// Takes flat pictures in the order in which they are to lie on each other and joins neighbours into one draw call as long
/// as material, texture and mask stay the same. Materials count as they are when all pictures have been taken.
/// </summary>
public interface IPainter
{
    /// <param name="triangles">Three vertex numbers each.</param>
    /// <param name="material">Null for plain, tinted and blended.</param>
    /// <param name="texture">Null for white; stands in for the material's main texture.</param>
    /// <param name="toWorld">Applied to the vertices.</param>
    void Draw(
        ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, Material? material, Texture? texture, in Matrix4x4 toWorld);

    /// <summary>The short way for rectangles that come by the thousand.</summary>
    void Draw(in Quad quad, Material? material, Texture? texture)
    {
        Span<Vertex> corners = stackalloc Vertex[4];
        quad.CopyTo(ref corners[0]);
        Draw(corners, [0, 1, 2, 2, 3, 0], material, texture, Matrix4x4.Identity);
    }
}
