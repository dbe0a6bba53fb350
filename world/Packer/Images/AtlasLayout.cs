namespace Vorn.Packing;

/// <summary>Deterministic rectangle packing. Tries each power-of-two width and keeps the smallest area.</summary>
static class AtlasLayout
{
    const int MaxSize = 4096;

    public static (int Width, int Height, (int X, int Y)[] Positions) Arrange((int Width, int Height)[] sizes)
    {
        var highestFirst = Enumerable.Range(0, sizes.Length).OrderByDescending(i => sizes[i].Height);
        int[] order = [.. highestFirst.ThenByDescending(i => sizes[i].Width)];
        (int Width, int Height, (int X, int Y)[] Positions) best = default;
        for (var width = 32; width <= MaxSize; width *= 2)
        {
            if (TryPack(sizes, order, width) is not { } found) continue;
            if (best.Positions == null || found.Width * found.Height < best.Width * best.Height) best = found;
        }
        if (best.Positions != null) return best;
        throw new SourceException($"These images don't fit into {MaxSize} x {MaxSize} pixels.");
    }

    /// <summary>Skyline packing: puts each rectangle as low as possible. Returns null if they don't all fit.</summary>
    static (int Width, int Height, (int X, int Y)[] Positions)? TryPack((int Width, int Height)[] sizes, int[] order, int width)
    {
        var heights = new int[width];
        var positions = new (int X, int Y)[sizes.Length];
        foreach (var i in order)
        {
            var (w, h) = sizes[i];
            if (w > width) return null;
            var best = (X: 0, Y: int.MaxValue);
            for (var x = 0; x + w <= width; x++)
            {
                // Only positions where the skyline changes height can be better than the previous one.
                if (x > 0 && heights[x] == heights[x - 1]) continue;
                var y = Highest(heights.AsSpan(x, w));
                if (y < best.Y) best = (x, y);
            }
            if (best.Y + h > MaxSize) return null;
            positions[i] = best;
            heights.AsSpan(best.X, w).Fill(best.Y + h);
        }
        return (width, Highest(heights), positions);
    }

    static int Highest(ReadOnlySpan<int> heights)
    {
        var highest = 0;
        foreach (var height in heights) highest = Math.Max(highest, height);
        return highest;
    }
}
