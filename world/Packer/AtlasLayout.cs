namespace Vorn.Packing;

/// <summary>Finds room for rectangles in as small a texture as it can, always in the same way.</summary>
static class AtlasLayout
{
    const int LongestSide = 4096;

    public static (int Width, int Height, (int X, int Y)[] Places) Arrange((int Width, int Height)[] sizes)
    {
        var highestFirst = Enumerable.Range(0, sizes.Length).OrderByDescending(i => sizes[i].Height);
        int[] order = [.. highestFirst.ThenByDescending(i => sizes[i].Width)];
        (int Width, int Height, (int X, int Y)[] Places) best = default;
        for (var width = 32; width <= LongestSide; width *= 2)
        {
            if (Stack(sizes, order, width) is not { } found) continue;
            if (best.Places == null || found.Width * found.Height < best.Width * best.Height) best = found;
        }
        if (best.Places != null) return best;
        throw new SourceException($"These pictures don't fit into {LongestSide} x {LongestSide} pixels.");
    }

    /// <summary>Puts each rectangle where its upper edge stays lowest, upon those that lie there already.</summary>
    static (int Width, int Height, (int X, int Y)[] Places)? Stack((int Width, int Height)[] sizes, int[] order, int width)
    {
        var heights = new int[width];
        var places = new (int X, int Y)[sizes.Length];
        foreach (var i in order)
        {
            var (w, h) = sizes[i];
            if (w > width) return null;
            var best = (X: 0, Y: int.MaxValue);
            for (var x = 0; x + w <= width; x++)
            {
                // Beside a place of the same height there is nothing to gain.
                if (x > 0 && heights[x] == heights[x - 1]) continue;
                var y = Highest(heights.AsSpan(x, w));
                if (y < best.Y) best = (x, y);
            }
            if (best.Y + h > LongestSide) return null;
            places[i] = best;
            heights.AsSpan(best.X, w).Fill(best.Y + h);
        }
        return (width, Highest(heights), places);
    }

    static int Highest(ReadOnlySpan<int> heights)
    {
        var highest = 0;
        foreach (var height in heights) highest = Math.Max(highest, height);
        return highest;
    }
}
