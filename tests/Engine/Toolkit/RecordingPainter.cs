/*
 * Keeps what a canvas draws so that tests can inspect it afterwards. Spans are valid only during
 * the call, so Draw copies them to arrays, moves the vertices to world space and checks the
 * indices before adding the batch.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

/// <summary>Records one batch per draw call, with vertices in world space.</summary>
sealed class RecordingPainter : IPainter
{
    public readonly record struct Batch(Vertex[] Vertices, int[] Triangles, Material? Material, Texture? Texture);

    public List<Batch> Batches { get; } = [];

    public IEnumerable<Vertex> Vertices => Batches.SelectMany(batch => batch.Vertices);

    public void Draw(
        ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, Material? material, Texture? texture, in Matrix4x4 toWorld)
    {
        var worldVertices = vertices.ToArray();
        foreach (ref var vertex in worldVertices.AsSpan()) vertex.Position = Vector3.Transform(vertex.Position, toWorld);
        // With four vertices, for example, only indices 0 to 3 pass.
        Assert.All(triangles.ToArray(), corner => Assert.InRange(corner, 0, worldVertices.Length - 1));
        Batches.Add(new Batch(worldVertices, triangles.ToArray(), material, texture));
    }
}
