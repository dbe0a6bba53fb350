using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>The vertex attribute locations in the shaders.</summary>
enum Attribute : uint
{
    Position,
    Normal,
    Uv,
    Uv2,
    Color,
    Bones,
    Weights,
}

static unsafe class GlAttribute
{
    /// <summary>Describes one attribute of the bound vertex array, taken from the bound buffer.</summary>
    /// <typeparam name="T">A vertex in that buffer.</typeparam>
    /// <param name="offset">Of the field in <typeparamref name="T"/>, in bytes.</param>
    public static void SetAttribute<T>(this GL gl, Attribute attribute, int count, VertexAttribPointerType type, int offset)
        where T : unmanaged
    {
        gl.EnableVertexAttribArray((uint)attribute);
        gl.VertexAttribPointer((uint)attribute, count, type, attribute == Attribute.Color, (uint)sizeof(T), (void*)offset);
    }
}
