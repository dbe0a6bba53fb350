using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>The vertex format of 2D geometry: the UI toolkit, text and the immediate GUI.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex(Vector3 position, Vector2 uv, Color32 color)
{
    public Vector3 Position = position;
    public Vector2 Uv = uv;
    public Color32 Color = color;
}

/// <summary>A rectangle in 3D space: its centre, and the vectors from there to its right and top edges.</summary>
public readonly record struct Quad(Vector3 Center, Vector3 Right, Vector3 Up, Rect Uv, Color32 Color)
{
    /// <summary>Writes the four corners, clockwise from the upper left.</summary>
    internal void CopyTo(ref Vertex corners)
    {
        var (rising, falling) = (Right + Up, Right - Up);
        corners = new Vertex(Center - falling, new Vector2(Uv.X, Uv.Top), Color);
        Unsafe.Add(ref corners, 1) = new Vertex(Center + rising, new Vector2(Uv.Right, Uv.Top), Color);
        Unsafe.Add(ref corners, 2) = new Vertex(Center + falling, new Vector2(Uv.Right, Uv.Y), Color);
        Unsafe.Add(ref corners, 3) = new Vertex(Center - rising, new Vector2(Uv.X, Uv.Y), Color);
    }
}

/// <summary>
/// Accepts 2D geometry in back-to-front order and merges consecutive items into one draw call while material, texture
/// and mask stay the same. Material values are read when the batch is flushed, not when an item is added.
/// </summary>
public interface IPainter
{
    /// <param name="triangles">Three vertex indices per triangle.</param>
    /// <param name="material">Null for the default material: unlit, tinted and alpha-blended.</param>
    /// <param name="texture">Overrides the material's main texture; null for white.</param>
    /// <param name="toWorld">Applied to the vertices.</param>
    void Draw(
        ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, Material? material, Texture? texture, in Matrix4x4 toWorld);

    /// <summary>The fast path for drawing many rectangles.</summary>
    void Draw(in Quad quad, Material? material, Texture? texture)
    {
        Span<Vertex> corners = stackalloc Vertex[4];
        quad.CopyTo(ref corners[0]);
        Draw(corners, [0, 1, 2, 2, 3, 0], material, texture, Matrix4x4.Identity);
    }
}
