using System.Numerics;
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

/// <summary>
/// Takes flat pictures in the order in which they are to lie on each other and joins neighbours into one draw call as long
/// as material, texture and mask stay the same.
/// </summary>
public interface IPainter
{
    /// <param name="triangles">Three vertex numbers each.</param>
    /// <param name="material">Null for plain, tinted and blended.</param>
    /// <param name="texture">Null for white; stands in for the material's main texture.</param>
    /// <param name="toWorld">Applied to the vertices.</param>
    void Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, Material? material, Texture? texture, in Matrix4x4 toWorld);
}
