using System.Numerics;
using System.Runtime.CompilerServices;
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

/// <summary>
/// A mesh on the GPU: one buffer with the attribute arrays back to back, and one with the indices of all submeshes, followed by
/// those of the distant ones.
/// </summary>
sealed unsafe class GlMesh : GlResource
{
    readonly Mesh source;
    readonly uint vertexBuffer, indexBuffer;
    readonly List<(int Start, int Length)> submeshes = [];
    int uploadedVersion = -1, influencesVersion = -1;

    public GlMesh(GlDevice device, Mesh source) : base(device)
    {
        this.source = source;
        VertexArray = Gl.GenVertexArray();
        vertexBuffer = Gl.GenBuffer();
        indexBuffer = Gl.GenBuffer();
    }

    public uint VertexArray { get; }

    /// <summary>The number of bones that the vertex stage must blend: 1, 2 or 4.</summary>
    public int Influences
    {
        get
        {
            if (influencesVersion != source.Version)
            {
                field = CountInfluences();
                influencesVersion = source.Version;
            }
            return field;
        }
    }

    /// <summary>Draws with the current program. A loaded mesh is skipped until a frame has upload time left for it.</summary>
    public void Draw(int submesh, bool isDistant)
    {
        var isBudgeted = uploadedVersion < 0 && source.AllowsDeferredUpload;
        if (isBudgeted && !Device.UploadBudget.HasTime)
        {
            Device.MarkIncomplete();
            return;
        }
        Device.State.BindVertexArray(VertexArray);
        if (isBudgeted) Device.UploadBudget.BeginUpload();
        if (uploadedVersion != source.Version) Upload();
        if (isBudgeted) Device.UploadBudget.EndUpload();
        var (start, length) = submeshes[isDistant ? source.Submeshes.Count + submesh : submesh];
        Gl.DrawElements(PrimitiveType.Triangles, (uint)length, DrawElementsType.UnsignedInt, (void*)(start * sizeof(int)));
    }

    protected override void Free()
    {
        Device.State.ForgetVertexArray(VertexArray);
        Gl.DeleteVertexArray(VertexArray);
        Gl.DeleteBuffer(vertexBuffer);
        Gl.DeleteBuffer(indexBuffer);
    }

    int CountInfluences()
    {
        var most = Vector4.Zero;
        foreach (var weight in source.Weights) most = Vector4.Max(most, weight.Weights);
        return most.W > 0 || most.Z > 0 ? 4 : most.Y > 0 ? 2 : 1;
    }

    void Upload()
    {
        uploadedVersion = source.Version;
        var usage = source.Dynamic ? BufferUsageARB.DynamicDraw : BufferUsageARB.StaticDraw;
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
        var bones = Array.ConvertAll(source.Weights, PackBones);
        var weights = Array.ConvertAll(source.Weights, static weight => weight.Weights);
        var size = ByteSize(source.Vertices) + ByteSize(source.Normals) + ByteSize(source.Uv) + ByteSize(source.Uv2)
            + ByteSize(source.Colors) + ByteSize(bones) + ByteSize(weights);
        Gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)size, null, usage);
        var offset = 0;
        UploadAttribute(Attribute.Position, source.Vertices, 3, VertexAttribPointerType.Float, ref offset);
        UploadAttribute(Attribute.Normal, source.Normals, 3, VertexAttribPointerType.Float, ref offset);
        UploadAttribute(Attribute.Uv, source.Uv, 2, VertexAttribPointerType.Float, ref offset);
        UploadAttribute(Attribute.Uv2, source.Uv2, 2, VertexAttribPointerType.Float, ref offset);
        UploadAttribute(Attribute.Color, source.Colors, 4, VertexAttribPointerType.UnsignedByte, ref offset);
        UploadAttribute(Attribute.Bones, bones, 4, VertexAttribPointerType.UnsignedByte, ref offset);
        UploadAttribute(Attribute.Weights, weights, 4, VertexAttribPointerType.Float, ref offset);

        UploadIndices(usage);
    }

    void UploadIndices(BufferUsageARB usage)
    {
        submeshes.Clear();
        var length = 0;
        int[][] lists = [.. source.Submeshes, .. source.DistantSubmeshes];
        foreach (var list in lists)
        {
            submeshes.Add((length, list.Length));
            length += list.Length;
        }
        Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer);
        Gl.BufferData(BufferTargetARB.ElementArrayBuffer, (nuint)(length * sizeof(int)), null, usage);
        for (var i = 0; i < submeshes.Count; i++)
        {
            var list = lists[i];
            fixed (int* first = list)
            {
                var offset = submeshes[i].Start * sizeof(int);
                Gl.BufferSubData(BufferTargetARB.ElementArrayBuffer, offset, (nuint)ByteSize(list), first);
            }
        }
    }

    static uint PackBones(BoneWeight weight) =>
        BitConverter.ToUInt32([(byte)weight.Bone0, (byte)weight.Bone1, (byte)weight.Bone2, (byte)weight.Bone3]);

    static int ByteSize<T>(T[] values) where T : unmanaged => values.Length * Unsafe.SizeOf<T>();

    /// <summary>An attribute that is missing or has the wrong length is disabled, so all vertices get its default.</summary>
    void UploadAttribute<T>(Attribute attribute, T[] values, int count, VertexAttribPointerType type, ref int offset)
        where T : unmanaged
    {
        if (values.Length != source.Vertices.Length || values.Length == 0)
        {
            Gl.DisableVertexAttribArray((uint)attribute);
            return;
        }
        fixed (T* first = values) Gl.BufferSubData(BufferTargetARB.ArrayBuffer, offset, (nuint)ByteSize(values), first);
        Gl.EnableVertexAttribArray((uint)attribute);
        Gl.VertexAttribPointer((uint)attribute, count, type, attribute == Attribute.Color, (uint)sizeof(T), (void*)offset);
        offset += ByteSize(values);
    }
}
