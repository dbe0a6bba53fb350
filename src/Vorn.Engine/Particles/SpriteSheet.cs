namespace Vorn.Engine;

/// <summary>A run of cells in a texture that is divided into a grid. Cells count row by row from the upper left.</summary>
public sealed record SpriteSheet
{
    public int Columns { get; init; } = 1;
    public int Rows { get; init; } = 1;
    public int First { get; init; }
    public int Count { get; init; } = 1;

    /// <summary>How often a particle plays through the cells in its life. With 0, each particle keeps one random cell.</summary>
    public float Cycles { get; init; }

    internal Rect UvOf(in Particle particle)
    {
        var progress = Cycles > 0 ? particle.Age * Cycles : particle.Seed;
        var (row, column) = Math.DivRem(First + ((int)(progress * Count) % Count), Columns);
        var (width, height) = (1f / Columns, 1f / Rows);
        return new Rect(column * width, 1 - ((row + 1) * height), width, height);
    }
}
