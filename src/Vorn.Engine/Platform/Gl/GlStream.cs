using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>
/// Memory for what is drawn once. It is filled from front to back and then exchanged for new, so that nothing is written
/// over that may still be drawn.
/// </summary>
sealed unsafe class GlStream(GL gl, int size)
{
    int used;

    public uint Name { get; } = Allocate(gl, gl.GenBuffer(), size);

    /// <summary>Answers where the data begins, counted in its own items.</summary>
    public int Add<T>(ReadOnlySpan<T> data) where T : unmanaged
    {
        var length = data.Length * sizeof(T);
        var start = (used + sizeof(T) - 1) / sizeof(T);
        if ((start * sizeof(T)) + length > size)
        {
            size = Math.Max(size, length);
            Allocate(gl, Name, size);
            start = 0;
        }
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Name);
        fixed (T* first = data) gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, start * sizeof(T), (nuint)length, first);
        used = (start * sizeof(T)) + length;
        return start;
    }

    static uint Allocate(GL gl, uint name, int size)
    {
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, name);
        gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)size, null, BufferUsageARB.StreamDraw);
        return name;
    }
}

/// <summary>The stream of flat pictures: their corners, and the numbers of these by threes.</summary>
sealed unsafe class GlFlats
{
    const int VertexBytes = 4 << 20, TriangleBytes = 2 << 20;

    readonly GlStream vertices, triangles;
    readonly uint array;

    public GlFlats(GL gl, GlState state)
    {
        (vertices, triangles) = (new GlStream(gl, VertexBytes), new GlStream(gl, TriangleBytes));
        state.BindVertices(array = gl.GenVertexArray());
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, triangles.Name);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Name);
        Put(gl, Attribute.Position, 3, VertexAttribPointerType.Float, 0);
        Put(gl, Attribute.Uv, 2, VertexAttribPointerType.Float, 12);
        Put(gl, Attribute.Color, 4, VertexAttribPointerType.UnsignedByte, 20);
    }

    /// <summary>Answers the first vertex and the first of the vertex numbers.</summary>
    public (int Vertex, int Number) Add(ReadOnlySpan<Vertex> corners, ReadOnlySpan<int> numbers) =>
        (vertices.Add(corners), triangles.Add(numbers));

    public void Bind(GlState state) => state.BindVertices(array);

    static void Put(GL gl, Attribute attribute, int count, VertexAttribPointerType type, int place)
    {
        gl.EnableVertexAttribArray((uint)attribute);
        var isColor = type == VertexAttribPointerType.UnsignedByte;
        gl.VertexAttribPointer((uint)attribute, count, type, isColor, (uint)sizeof(Vertex), (void*)place);
    }
}
