/*
 * Keeps a mesh in OpenGL buffers and draws its submeshes. The constructor records the vertex
 * layout in a vertex array but uploads no data. Draw compares the uploaded version with the
 * source's and calls Upload when they differ, which refills the buffers and the table of index
 * ranges that Draw then reads. The first upload may be postponed by the device's upload budget;
 * Draw then marks the frame incomplete and returns. Influences depends on the source alone, so it
 * can be read before anything is uploaded.
 */
using System.Buffers;
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>A mesh on the GPU: its vertices, and the indices of all submeshes, followed by those of the distant ones.</summary>
sealed unsafe class GlMesh : GlResource
{
    readonly Mesh source;
    readonly uint vertexArray, vertexBuffer, influenceBuffer, indexBuffer;
    readonly List<(int Start, int Length)> submeshes = [];
    /// <summary>
    /// -1 means never done, which Draw tests for. The two are separate because Influences may be
    /// read while the upload is still postponed.
    /// </summary>
    int uploadedVersion = -1, influencesVersion = -1;

    public GlMesh(GlDevice device, Mesh source) : base(device)
    {
        this.source = source;
        vertexArray = Gl.GenVertexArray();
        vertexBuffer = Gl.GenBuffer();
        influenceBuffer = Gl.GenBuffer();
        indexBuffer = Gl.GenBuffer();
        // The vertex array must be bound first: it records the element buffer bound here and, with
        // each attribute, the array buffer bound at that moment. The influence attributes follow
        // in UploadInfluences.
        Device.State.BindVertexArray(vertexArray);
        Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer);
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
        Gl.SetAttribute<MeshVertex>(Attribute.Position, 3, VertexAttribPointerType.Float, 0);
        Gl.SetAttribute<MeshVertex>(Attribute.Normal, 3, VertexAttribPointerType.Float, 12);
        Gl.SetAttribute<MeshVertex>(Attribute.Uv, 2, VertexAttribPointerType.Float, 24);
        Gl.SetAttribute<MeshVertex>(Attribute.Uv2, 2, VertexAttribPointerType.Float, 32);
        Gl.SetAttribute<MeshVertex>(Attribute.Color, 4, VertexAttribPointerType.UnsignedByte, 40);
    }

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
        // Holds for the first upload only. Once there is data on the GPU, a changed source is
        // uploaded at once, whatever the budget.
        var isBudgeted = uploadedVersion < 0 && source.AllowsDeferredUpload;
        if (isBudgeted && !Device.UploadBudget.HasTime)
        {
            Device.MarkIncomplete();
            return;
        }
        // Must precede Upload, which binds the element buffer and sets the influence attributes in
        // whichever vertex array is bound.
        Device.State.BindVertexArray(vertexArray);
        if (isBudgeted) Device.UploadBudget.BeginUpload();
        if (uploadedVersion != source.Version) Upload();
        if (isBudgeted) Device.UploadBudget.EndUpload();
        // With 2 submeshes, distant submesh 1 is entry 3. OpenGL wants the start in bytes, so a
        // range that starts at index 300 is drawn from offset 1200.
        var (start, length) = submeshes[isDistant ? source.Submeshes.Count + submesh : submesh];
        Gl.DrawElements(PrimitiveType.Triangles, (uint)length, DrawElementsType.UnsignedInt, (void*)(start * sizeof(int)));
    }

    protected override void Free()
    {
        Device.State.ForgetVertexArray(vertexArray);
        Gl.DeleteVertexArray(vertexArray);
        Gl.DeleteBuffer(vertexBuffer);
        Gl.DeleteBuffer(influenceBuffer);
        Gl.DeleteBuffer(indexBuffer);
    }

    int CountInfluences()
    {
        // The largest weight per slot over all vertices decides: a maximum of (1, 0.4, 0, 0) gives
        // 2, and any weight in the third or fourth slot gives 4. Without weights the maximum stays
        // zero, which gives 1.
        var most = Vector4.Zero;
        foreach (var weight in source.Weights) most = Vector4.Max(most, weight.Weights);
        return most.W > 0 || most.Z > 0 ? 4 : most.Y > 0 ? 2 : 1;
    }

    void Upload()
    {
        uploadedVersion = source.Version;
        var usage = source.Dynamic ? BufferUsageARB.DynamicDraw : BufferUsageARB.StaticDraw;
        UploadVertices(usage);
        // Weights that do not match the vertices one to one are not uploaded.
        if (source.Weights.Length == source.Vertices.Length) UploadInfluences(usage);
        UploadIndices(usage);
    }

    void UploadVertices(BufferUsageARB usage)
    {
        var positions = source.Vertices;
        var (normals, colors) = (PerVertex(source.Normals), PerVertex(source.Colors));
        var (uv, uv2) = (PerVertex(source.Uv), PerVertex(source.Uv2));
        // The pool may return a longer array with old contents, so every used element is written
        // in full and the upload takes just the first positions.Length. BufferData copies them, so
        // the array can go back right after.
        var vertices = ArrayPool<MeshVertex>.Shared.Rent(positions.Length);
        for (var i = 0; i < positions.Length; i++)
        {
            vertices[i] = new MeshVertex
            {
                Position = positions[i],
                Normal = normals != null ? normals[i] : default,
                Uv = uv != null ? uv[i] : default,
                Uv2 = uv2 != null ? uv2[i] : default,
                Color = colors != null ? colors[i] : Color32.White,
            };
        }
        Upload(BufferTargetARB.ArrayBuffer, vertexBuffer, vertices.AsSpan(0, positions.Length), usage);
        ArrayPool<MeshVertex>.Shared.Return(vertices);

        // An attribute that is missing or has the wrong length gets its default at all vertices.
        T[]? PerVertex<T>(T[] values) => values.Length == positions.Length ? values : null;
    }

    void UploadInfluences(BufferUsageARB usage)
    {
        var influences = Array.ConvertAll(source.Weights, static weight => new Influence(PackBones(weight), weight.Weights));
        Upload(BufferTargetARB.ArrayBuffer, influenceBuffer, influences, usage);
        // The attributes refer to the buffer that Upload has just bound. The weights start at byte
        // 4, after the packed bones.
        Gl.SetAttribute<Influence>(Attribute.Bones, 4, VertexAttribPointerType.UnsignedByte, 0);
        Gl.SetAttribute<Influence>(Attribute.Weights, 4, VertexAttribPointerType.Float, 4);
    }

    void UploadIndices(BufferUsageARB usage)
    {
        // Submeshes of 6 and 3 indices and a distant one of 3 give the ranges (0, 6), (6, 3) and
        // (9, 3).
        submeshes.Clear();
        var indices = new List<int>();
        foreach (var list in (IEnumerable<int[]>)[.. source.Submeshes, .. source.DistantSubmeshes])
        {
            submeshes.Add((indices.Count, list.Length));
            indices.AddRange(list);
        }
        Upload(BufferTargetARB.ElementArrayBuffer, indexBuffer, CollectionsMarshal.AsSpan(indices), usage);
    }

    /// <summary>
    /// Keeps the bones in memory order on any platform, as the attribute reads four separate bytes.
    /// A bone index must fit in a byte.
    /// </summary>
    static uint PackBones(BoneWeight weight) =>
        BitConverter.ToUInt32([(byte)weight.Bone0, (byte)weight.Bone1, (byte)weight.Bone2, (byte)weight.Bone3]);

    void Upload<T>(BufferTargetARB target, uint buffer, ReadOnlySpan<T> data, BufferUsageARB usage) where T : unmanaged
    {
        Gl.BindBuffer(target, buffer);
        Gl.BufferData(target, data, usage);
    }

    /// <summary>
    /// All meshes have this layout, whatever their attributes: a software renderer compiles each vertex shader anew for every
    /// other layout, which takes it 40 to 60 ms in the middle of a walk.
    /// </summary>
    struct MeshVertex
    {
        /// <summary>
        /// The order fixes the offsets in the constructor: 12 + 12 + 8 + 8 bytes put Color at 40.
        /// </summary>
        public Vector3 Position, Normal;
        public Vector2 Uv, Uv2;
        public Color32 Color;
    }

    /// <param name="Bones">Four indices of a byte each.</param>
    readonly record struct Influence(uint Bones, Vector4 Weights);
}
