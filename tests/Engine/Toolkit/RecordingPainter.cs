using System.Numerics;

namespace Vorn.Engine.Tests;

/// <summary>Keeps what is drawn, one batch for each call, with its vertices in the world's space.</summary>
sealed class RecordingPainter : IPainter
{
    public readonly record struct Batch(Vertex[] Vertices, int[] Triangles, Material? Material, Texture? Texture);

    public List<Batch> Batches { get; } = [];

    public IEnumerable<Vertex> Vertices => Batches.SelectMany(batch => batch.Vertices);

    public void Draw(
        ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, Material? material, Texture? texture, in Matrix4x4 toWorld)
    {
        var placed = vertices.ToArray();
        foreach (ref var vertex in placed.AsSpan()) vertex.Position = Vector3.Transform(vertex.Position, toWorld);
        Assert.All(triangles.ToArray(), corner => Assert.InRange(corner, 0, placed.Length - 1));
        Batches.Add(new Batch(placed, triangles.ToArray(), material, texture));
    }
}
