/*
 * Gathers many small draws so that the device gets them in one call. Both Draw methods let Reserve
 * make room and open a batch where needed, then append at the two counts. Flush turns each batch
 * into one BatchDraw per shader pass, in the order of drawing, and resets the counts. The arrays
 * keep their size for the next round.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>Collects 2D geometry in shared vertex and index arrays; a new material or texture starts a new draw call.</summary>
sealed class Batcher(RenderPipeline pipeline) : IPainter
{
    /// <summary>
    /// A batch stores only its start; it ends where the next one starts, or at indexCount.
    /// </summary>
    readonly List<Batch> batches = [];
    BatchDraw[] draws = new BatchDraw[16];
    Vertex[] vertices = new Vertex[1024];
    int[] indices = new int[2048];
    int vertexCount, indexCount;
    /// <summary>
    /// These hold the arguments as passed, before defaults replace null, and they outlive a flush.
    /// </summary>
    Material? lastMaterial;
    Texture? lastTexture;

    public bool IsEmpty => indexCount == 0;

    public void Draw(
        ReadOnlySpan<Vertex> added, ReadOnlySpan<int> addedIndices, Material? material, Texture? texture, in Matrix4x4 toWorld)
    {
        // Without this, a batch with no indices would be left in the list.
        if (addedIndices.IsEmpty) return;
        Reserve(added.Length, addedIndices.Length, material, texture);
        var destination = vertices.AsSpan(vertexCount, added.Length);
        added.CopyTo(destination);
        if (!toWorld.IsIdentity)
        {
            foreach (ref var vertex in destination) vertex.Position = Vector3.Transform(vertex.Position, toWorld);
        }
        var indexSpan = indices.AsSpan(indexCount, addedIndices.Length);
        // Added indices count from their own first vertex, so with 4 vertices stored, 0, 1, 2
        // become 4, 5, 6. The vertex count must therefore grow only afterwards.
        for (var i = 0; i < indexSpan.Length; i++) indexSpan[i] = addedIndices[i] + vertexCount;
        vertexCount += added.Length;
        indexCount += addedIndices.Length;
    }

    public void Draw(in Quad quad, Material? material, Texture? texture)
    {
        Reserve(4, 6, material, texture);
        // Reserve has sized both arrays. Bounds checks would take half of this method's time.
        quad.CopyTo(ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(vertices), vertexCount));
        ref var index = ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(indices), indexCount);
        // Two triangles share the diagonal: from vertex 8 on, the indices are 8, 9, 10 and 10, 11,
        // 8. The four corners must thus run around the quad.
        index = vertexCount;
        Unsafe.Add(ref index, 1) = vertexCount + 1;
        Unsafe.Add(ref index, 2) = vertexCount + 2;
        Unsafe.Add(ref index, 3) = vertexCount + 2;
        Unsafe.Add(ref index, 4) = vertexCount + 3;
        Unsafe.Add(ref index, 5) = vertexCount;
        vertexCount += 4;
        indexCount += 6;
    }

    /// <summary>Draws the collected geometry into the current view and empties the batcher.</summary>
    public void Flush(IGraphicsDevice device)
    {
        var count = 0;
        for (var i = 0; i < batches.Count; i++)
        {
            var (start, material, texture) = batches[i];
            // Starts of 0 and 6 with 18 indices give lengths of 6 and 12.
            var end = i + 1 < batches.Count ? batches[i + 1].Start : indexCount;
            foreach (var pass in pipeline.PassesOf(material.Shader))
            {
                if (count == draws.Length) Array.Resize(ref draws, count * 2);
                draws[count++] = new BatchDraw(new Surface(pass, material.Values, texture), start, end - start);
            }
        }
        // The spans are taken before the counts are reset, and keep their lengths for the device.
        var vertexSpan = vertices.AsSpan(0, vertexCount);
        var indexSpan = indices.AsSpan(0, indexCount);
        batches.Clear();
        vertexCount = indexCount = 0;
        if (count > 0) device.Draw(vertexSpan, indexSpan, draws.AsSpan(0, count));
        // Drops the references to material values and textures, which the array would otherwise
        // keep alive. It has to follow the device's call, which reads the same array.
        Array.Clear(draws, 0, count);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void Reserve(int moreVertices, int moreIndices, Material? material, Texture? texture)
    {
        // After a flush the material and texture may still match while the batch list is empty, so
        // an index count of 0 also forces a new batch.
        if (texture != lastTexture || material != lastMaterial || indexCount == 0) StartBatch(material, texture);
        if (vertexCount + moreVertices > vertices.Length) Grow(ref vertices, vertexCount + moreVertices);
        if (indexCount + moreIndices > indices.Length) Grow(ref indices, indexCount + moreIndices);
    }

    void StartBatch(Material? material, Texture? texture)
    {
        lastMaterial = material;
        lastTexture = texture;
        batches.Add(new Batch(indexCount, material ?? pipeline.DefaultMaterial, texture ?? pipeline.WhiteTexture));
    }

    /// <summary>
    /// Doubling keeps copies rare, and the maximum covers a single large mesh: 1024 entries grow
    /// straight to 5000 if that many are needed. The array is replaced, so take spans and
    /// references only after Reserve.
    /// </summary>
    static void Grow<T>(ref T[] list, int needed) => Array.Resize(ref list, Math.Max(needed, list.Length * 2));

    readonly record struct Batch(int Start, Material Material, Texture Texture);
}
