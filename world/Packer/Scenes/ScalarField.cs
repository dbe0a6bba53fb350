/*
 * Keeps a grid of numbers over a ground rectangle, row by row from its minimum corner. Update and
 * FillTriangle write cells, Blur smooths the whole grid in place, and the indexer reads a blend of
 * four neighbouring cells. Cell centres lie half a cell inside the cell's edges, and the
 * conversions between points and cells must agree on that half.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A number for each point of a rectangle of the ground plane, stored at the centres of square cells.</summary>
sealed class ScalarField
{
    readonly Rect extent;
    readonly float cellsPerMetre;
    readonly int columns, rows;
    readonly float[] values;

    public ScalarField(Rect extent, float cellsPerMetre, float initial = 0)
    {
        this.extent = extent;
        this.cellsPerMetre = cellsPerMetre;
        columns = (int)MathF.Round(extent.Width * cellsPerMetre);
        rows = (int)MathF.Round(extent.Height * cellsPerMetre);
        values = new float[columns * rows];
        Array.Fill(values, initial);
    }

    /// <summary>Interpolates between the cells; beyond the rectangle the border's values continue.</summary>
    public float this[Vector2 point]
    {
        get
        {
            // Stopping 1.001 short of the count keeps the neighbours at cell + 1 and cell +
            // columns in range: with 10 columns, x ends at 8.999, so cell 8 blends with 9. The
            // field needs at least two columns and two rows, or Clamp throws because its maximum
            // is below its minimum.
            var x = Math.Clamp(((point.X - extent.X) * cellsPerMetre) - 0.5f, 0, columns - 1.001f);
            var y = Math.Clamp(((point.Y - extent.Y) * cellsPerMetre) - 0.5f, 0, rows - 1.001f);
            var (cell, u, v) = (((int)y * columns) + (int)x, x - (int)x, y - (int)y);
            var lower = values[cell] + ((values[cell + 1] - values[cell]) * u);
            var upper = values[cell + columns] + ((values[cell + columns + 1] - values[cell + columns]) * u);
            return lower + ((upper - lower) * v);
        }
    }

    /// <param name="update">Takes the centre and the value of each cell in the area, and returns the new value.</param>
    public void Update(Rect area, Func<Vector2, float, float> update)
    {
        // Cells that the area only partly covers are included: an edge at 1.9 cells still updates
        // cell 1, whose centre is at 1.5.
        var (min, max) = ((area.Min - extent.Min) * cellsPerMetre, (area.Max - extent.Min) * cellsPerMetre);
        var (left, right) = (Math.Max((int)min.X, 0), Math.Min((int)max.X, columns - 1));
        for (var row = Math.Max((int)min.Y, 0); row <= Math.Min((int)max.Y, rows - 1); row++)
        {
            var z = extent.Y + ((row + 0.5f) / cellsPerMetre);
            for (var column = left; column <= right; column++)
            {
                ref var value = ref values[(row * columns) + column];
                value = update(new Vector2(extent.X + ((column + 0.5f) / cellsPerMetre), z), value);
            }
        }
    }

    /// <summary>Sets the cells whose centres are inside the triangle.</summary>
    public void FillTriangle(Vector2 a, Vector2 b, Vector2 c, float value)
    {
        a = ToCells(a);
        b = ToCells(b);
        c = ToCells(c);
        // Three swaps sort the corners by Y, so that the edge from a to c spans all the rows and b
        // splits the other side in two.
        if (a.Y > b.Y) (a, b) = (b, a);
        if (b.Y > c.Y) (b, c) = (c, b);
        if (a.Y > b.Y) (a, b) = (b, a);
        for (var row = Math.Max((int)MathF.Ceiling(a.Y), 0); row < c.Y && row < rows; row++)
        {
            // An edge is used only for rows from its lower end up to, but not including, its upper
            // end, so CrossingOf never divides by zero, even when a side is level.
            var (first, second) = (CrossingOf(a, c, row), row < b.Y ? CrossingOf(a, b, row) : CrossingOf(b, c, row));
            // Rounding both ends up makes the span half open: crossings at 2.3 and 5 fill columns
            // 3 and 4. Triangles that share an edge thus do not both claim a cell on it.
            var left = Math.Max((int)MathF.Ceiling(Math.Min(first, second)), 0);
            var right = Math.Min((int)MathF.Ceiling(Math.Max(first, second)), columns);
            if (left < right) values.AsSpan((row * columns) + left, right - left).Fill(value);
        }

        static float CrossingOf(Vector2 from, Vector2 to, float y) => from.X + ((to.X - from.X) * (y - from.Y) / (to.Y - from.Y));
    }

    /// <summary>Applies a box filter twice, which is close to a Gaussian.</summary>
    /// <param name="radius">In cells.</param>
    public void Blur(int radius)
    {
        var transposed = new float[values.Length];
        for (var pass = 0; pass < 2; pass++)
        {
            // Each call blurs along the rows and writes the result transposed. The second call,
            // with the sizes swapped, therefore blurs the columns and brings the layout back into
            // values.
            BlurRowsAndTranspose(values, transposed, columns, rows, radius);
            BlurRowsAndTranspose(transposed, values, rows, columns, radius);
        }
    }

    // Cell centres get whole coordinates.
    Vector2 ToCells(Vector2 point) => ((point - extent.Min) * cellsPerMetre) - new Vector2(0.5f);

    static void BlurRowsAndTranspose(float[] from, float[] to, int width, int height, int radius)
    {
        for (var y = 0; y < height; y++)
        {
            var (start, sum) = (y * width, 0f);
            // The sum covers 2 * radius + 1 cells, with the border value repeated outside the row.
            // Each step below adds the cell that enters and drops the one that leaves, so the cost
            // per cell does not grow with the radius.
            for (var x = -radius; x <= radius; x++) sum += from[start + Math.Clamp(x, 0, width - 1)];
            for (var x = 0; x < width; x++)
            {
                to[(x * height) + y] = sum / ((2 * radius) + 1);
                sum += from[start + Math.Min(x + radius + 1, width - 1)] - from[start + Math.Max(x - radius, 0)];
            }
        }
    }
}
