/*
 * Collects quads of four vertices each in one growing array and draws ranges of them as two
 * triangles per quad. Clear resets only the count, so both arrays are reused.
 */
namespace Vorn.Engine;

/// <summary>The vertices of the quads that renderers stream for one camera.</summary>
sealed class QuadBuffer
{
    Vertex[] vertices = [];
    int[] indices = [];

    public int Count { get; private set; }

    public void Clear() => Count = 0;

    /// <summary>The returned vertices are valid until the next call.</summary>
    public Span<Vertex> Append(int quads)
    {
        var start = Count * 4;
        Count += quads;
        // Grows to twice the need: 3 quads need 12 vertices and get 24.
        if (Count * 4 > vertices.Length) Array.Resize(ref vertices, Count * 8);
        return vertices.AsSpan(start, quads * 4);
    }

    public void Draw(IGraphicsDevice device, int first, int quads, in Surface surface)
    {
        // Indices count from the slice's first vertex, so one array serves any range.
        if (indices.Length < quads * 6) indices = CreateIndices(quads * 2);
        device.Draw(vertices.AsSpan(first * 4, quads * 4), indices.AsSpan(0, quads * 6), [new BatchDraw(surface, 0, quads * 6)]);
    }

    static int[] CreateIndices(int quads)
    {
        ReadOnlySpan<int> corners = [0, 1, 2, 2, 3, 0];
        var indices = new int[quads * 6];
        for (var i = 0; i < indices.Length; i++) indices[i] = (i / 6 * 4) + corners[i % 6];
        return indices;
    }
}
