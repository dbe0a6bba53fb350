using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>
/// A streaming buffer for data that is drawn once. It is filled sequentially and orphaned when full, so data that the GPU
/// may still be reading is never overwritten.
/// </summary>
/// <param name="isSoftware">
/// True reuses a full buffer. A software driver has read the data when the draw call returns, and clears each new buffer first.
/// </param>
sealed unsafe class GlStream(GL gl, int size, bool isSoftware)
{
    int used;

    public uint Name { get; } = Allocate(gl, gl.GenBuffer(), size);

    /// <summary>Appends data and returns its offset, in elements of <typeparamref name="T"/>.</summary>
    public int Add<T>(ReadOnlySpan<T> data) where T : unmanaged => Add(data, sizeof(T), data.Length * sizeof(T)) / sizeof(T);

    /// <summary>Appends data and returns its offset in bytes, a multiple of <paramref name="alignment"/>.</summary>
    /// <param name="room">The number of bytes that the buffer must have from that offset on.</param>
    public int Add<T>(ReadOnlySpan<T> data, int alignment, int room) where T : unmanaged
    {
        var length = data.Length * sizeof(T);
        var start = (used + alignment - 1) / alignment * alignment;
        if (start + room > size)
        {
            if (!isSoftware || room > size)
            {
                size = Math.Max(size, room);
                Allocate(gl, Name, size);
            }
            start = 0;
        }
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Name);
        fixed (T* first = data) gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, start, (nuint)length, first);
        used = start + length;
        return start;
    }

    static uint Allocate(GL gl, uint name, int size)
    {
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, name);
        gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)size, null, BufferUsageARB.StreamDraw);
        return name;
    }
}

/// <summary>The streaming vertex and index buffers for batched 2D geometry.</summary>
sealed unsafe class GlSpriteStream
{
    const int VertexBytes = 4 << 20, IndexBytes = 2 << 20;

    readonly GlStream vertices, indices;
    readonly uint vertexArray;

    public GlSpriteStream(GL gl, GlState state, bool isSoftware)
    {
        vertices = new GlStream(gl, VertexBytes, isSoftware);
        indices = new GlStream(gl, IndexBytes, isSoftware);
        state.BindVertexArray(vertexArray = gl.GenVertexArray());
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices.Name);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Name);
        gl.SetAttribute<Vertex>(Attribute.Position, 3, VertexAttribPointerType.Float, 0);
        gl.SetAttribute<Vertex>(Attribute.Uv, 2, VertexAttribPointerType.Float, 12);
        gl.SetAttribute<Vertex>(Attribute.Color, 4, VertexAttribPointerType.UnsignedByte, 20);
    }

    /// <summary>Appends geometry and returns the offsets of its first vertex and first index.</summary>
    public (int Vertex, int Index) Add(ReadOnlySpan<Vertex> newVertices, ReadOnlySpan<int> newIndices) =>
        (vertices.Add(newVertices), indices.Add(newIndices));

    public void Bind(GlState state) => state.BindVertexArray(vertexArray);
}
