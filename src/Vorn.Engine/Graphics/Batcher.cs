using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>Gathers flat pictures in two long lists and hands them to the device together, one draw for each change.</summary>
sealed class Batcher(Renderer renderer) : IPainter
{
    readonly List<Batch> batches = [];
    FlatDraw[] draws = new FlatDraw[16];
    Vertex[] vertices = new Vertex[1024];
    int[] triangles = new int[2048];
    int vertexCount, triangleCount;
    Material? lastMaterial;
    Texture? lastTexture;

    public bool IsEmpty => triangleCount == 0;

    public void Draw(
        ReadOnlySpan<Vertex> added, ReadOnlySpan<int> addedTriangles, Material? material, Texture? texture, in Matrix4x4 toWorld)
    {
        if (addedTriangles.IsEmpty) return;
        Reserve(added.Length, addedTriangles.Length, material, texture);
        var room = vertices.AsSpan(vertexCount, added.Length);
        added.CopyTo(room);
        if (!toWorld.IsIdentity)
        {
            foreach (ref var vertex in room) vertex.Position = Vector3.Transform(vertex.Position, toWorld);
        }
        var numbers = triangles.AsSpan(triangleCount, addedTriangles.Length);
        for (var i = 0; i < numbers.Length; i++) numbers[i] = addedTriangles[i] + vertexCount;
        vertexCount += added.Length;
        triangleCount += addedTriangles.Length;
    }

    public void Draw(in Quad quad, Material? material, Texture? texture)
    {
        Reserve(4, 6, material, texture);
        // Both lists were made long enough; checking every number again would take half of the time.
        quad.CopyTo(ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(vertices), vertexCount));
        ref var number = ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(triangles), triangleCount);
        number = vertexCount;
        Unsafe.Add(ref number, 1) = vertexCount + 1;
        Unsafe.Add(ref number, 2) = vertexCount + 2;
        Unsafe.Add(ref number, 3) = vertexCount + 2;
        Unsafe.Add(ref number, 4) = vertexCount + 3;
        Unsafe.Add(ref number, 5) = vertexCount;
        vertexCount += 4;
        triangleCount += 6;
    }

    /// <summary>Draws what was gathered into the present view, and forgets it.</summary>
    public void Flush(IGraphicsDevice device)
    {
        var count = 0;
        for (var i = 0; i < batches.Count; i++)
        {
            var (start, material, texture) = batches[i];
            var end = i + 1 < batches.Count ? batches[i + 1].Start : triangleCount;
            foreach (var pass in renderer.PassesOf(material.Shader))
            {
                if (count == draws.Length) Array.Resize(ref draws, count * 2);
                draws[count++] = new FlatDraw(new Surface(pass, material.Values, texture), start, end - start);
            }
        }
        var corners = vertices.AsSpan(0, vertexCount);
        var numbers = triangles.AsSpan(0, triangleCount);
        batches.Clear();
        vertexCount = triangleCount = 0;
        if (count > 0) device.Draw(corners, numbers, draws.AsSpan(0, count));
        Array.Clear(draws, 0, count);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void Reserve(int moreVertices, int moreNumbers, Material? material, Texture? texture)
    {
        if (texture != lastTexture || material != lastMaterial || triangleCount == 0) StartBatch(material, texture);
        if (vertexCount + moreVertices > vertices.Length) Grow(ref vertices, vertexCount + moreVertices);
        if (triangleCount + moreNumbers > triangles.Length) Grow(ref triangles, triangleCount + moreNumbers);
    }

    void StartBatch(Material? material, Texture? texture)
    {
        (lastMaterial, lastTexture) = (material, texture);
        batches.Add(new Batch(triangleCount, material ?? renderer.DefaultMaterial, texture ?? renderer.White));
    }

    static void Grow<T>(ref T[] list, int needed) => Array.Resize(ref list, Math.Max(needed, list.Length * 2));

    readonly record struct Batch(int Start, Material Material, Texture Texture);
}
