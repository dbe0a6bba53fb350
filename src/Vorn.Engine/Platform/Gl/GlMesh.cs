using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>The places of a vertex's parts in the programs.</summary>
enum Attribute : uint
{
    Position,
    Normal,
    Uv,
    Uv2,
    Color,
}

/// <summary>The device's copy of a mesh: all vertex arrays one behind the other, and the triangles of all submeshes.</summary>
sealed unsafe class GlMesh : GlCopy
{
    readonly Mesh source;
    readonly uint vertices, triangles;
    readonly List<(int Start, int Length)> parts = [];
    int stamp = -1;

    public GlMesh(GlDevice device, Mesh source) : base(device)
    {
        this.source = source;
        Array = Gl.GenVertexArray();
        vertices = Gl.GenBuffer();
        triangles = Gl.GenBuffer();
    }

    /// <summary>Its vertex array object.</summary>
    public uint Array { get; }

    /// <summary>Draws with the program that is in use. One from a file waits for a frame with time to copy it.</summary>
    public void Draw(int submesh)
    {
        if (stamp < 0 && source.MayArriveLate && !Device.Uploads.HasTime) return;
        Device.State.BindVertices(Array);
        if (stamp != source.Stamp) Update();
        var (start, length) = parts[submesh];
        Gl.DrawElements(PrimitiveType.Triangles, (uint)length, DrawElementsType.UnsignedInt, (void*)(start * sizeof(int)));
    }

    protected override void Free()
    {
        Device.State.ForgetVertices(Array);
        Gl.DeleteVertexArray(Array);
        Gl.DeleteBuffer(vertices);
        Gl.DeleteBuffer(triangles);
    }

    void Update()
    {
        stamp = source.Stamp;
        var usage = source.Dynamic ? BufferUsageARB.DynamicDraw : BufferUsageARB.StaticDraw;
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices);
        var size = Size(source.Vertices) + Size(source.Normals) + Size(source.Uv) + Size(source.Uv2) + Size(source.Colors);
        Gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)size, null, usage);
        var place = 0;
        Put(Attribute.Position, source.Vertices, 3, VertexAttribPointerType.Float, ref place);
        Put(Attribute.Normal, source.Normals, 3, VertexAttribPointerType.Float, ref place);
        Put(Attribute.Uv, source.Uv, 2, VertexAttribPointerType.Float, ref place);
        Put(Attribute.Uv2, source.Uv2, 2, VertexAttribPointerType.Float, ref place);
        Put(Attribute.Color, source.Colors, 4, VertexAttribPointerType.UnsignedByte, ref place);

        PutTriangles(usage);
    }

    void PutTriangles(BufferUsageARB usage)
    {
        parts.Clear();
        var length = 0;
        foreach (var list in source.Submeshes)
        {
            parts.Add((length, list.Length));
            length += list.Length;
        }
        Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, triangles);
        Gl.BufferData(BufferTargetARB.ElementArrayBuffer, (nuint)(length * sizeof(int)), null, usage);
        for (var i = 0; i < parts.Count; i++)
        {
            var list = source.Submeshes[i];
            fixed (int* first = list)
            {
                Gl.BufferSubData(BufferTargetARB.ElementArrayBuffer, parts[i].Start * sizeof(int), (nuint)Size(list), first);
            }
        }
    }

    static int Size<T>(T[] values) where T : unmanaged => values.Length * Unsafe.SizeOf<T>();

    /// <summary>A part that the mesh doesn't have, or not for every vertex, is the same for all.</summary>
    void Put<T>(Attribute attribute, T[] values, int count, VertexAttribPointerType type, ref int place) where T : unmanaged
    {
        if (values.Length != source.Vertices.Length || values.Length == 0)
        {
            Gl.DisableVertexAttribArray((uint)attribute);
            return;
        }
        fixed (T* first = values) Gl.BufferSubData(BufferTargetARB.ArrayBuffer, place, (nuint)Size(values), first);
        Gl.EnableVertexAttribArray((uint)attribute);
        var isColor = type == VertexAttribPointerType.UnsignedByte;
        Gl.VertexAttribPointer((uint)attribute, count, type, isColor, (uint)sizeof(T), (void*)place);
        place += Size(values);
    }
}
