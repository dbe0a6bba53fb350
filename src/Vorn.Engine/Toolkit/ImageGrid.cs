namespace Vorn.Engine;

/// <summary>Builds a sliced or tiled image. Each axis has a border, one or more middle pieces, and another border.</summary>
static class ImageGrid
{
    // Beyond this count the tiles are enlarged instead; they are too small for the difference to show.
    const float MaxTiles = 10_000;

    public static void Add(Geometry into, Rect area, Sprite sprite, Color32 color, bool tiled, bool fillCenter)
    {
        var (source, borders, texture) = (sprite.Area, sprite.Borders, sprite.Texture);
        var columns = Axis.Of(area.X, area.Width, borders.Left, borders.Right, source.X, source.Width, texture.Width);
        var rows = Axis.Of(area.Y, area.Height, borders.Bottom, borders.Top, source.Y, source.Height, texture.Height);
        if (tiled)
        {
            var (width, height) = (source.Width - borders.Left - borders.Right, source.Height - borders.Bottom - borders.Top);
            columns = columns.Tiled(width);
            rows = rows.Tiled(height);
            var growth = MathF.Max(1, MathF.Sqrt(columns.Tiles * rows.Tiles / MaxTiles));
            columns = columns.Tiled(width * growth);
            rows = rows.Tiled(height * growth);
        }
        // A sprite with no borders always draws its centre, or nothing would be visible.
        fillCenter |= borders == default;
        for (var y = 0; y < rows.Count; y++)
        {
            var row = rows[y];
            for (var x = 0; x < columns.Count; x++)
            {
                var column = columns[x];
                if (row.Length <= 0 || column.Length <= 0 || (!fillCenter && row.Middle && column.Middle)) continue;
                into.AddQuad(
                    new Rect(column.Start, row.Start, column.Length, row.Length),
                    new Rect(column.Uv, row.Uv, column.UvLength, row.UvLength), color);
            }
        }
    }

    /// <param name="Uv">Normalized texture coordinate at which the piece starts.</param>
    readonly record struct Piece(float Start, float Length, float Uv, float UvLength, bool Middle = false);

    /// <param name="Tile">Drawn length of one tile of the sprite's middle.</param>
    readonly record struct Axis(Piece Before, Piece Middle, Piece After, float Tile)
    {
        /// <summary>Number of tiles in the middle, including a fraction for the last one.</summary>
        public float Tiles => Tile > 0 ? Middle.Length / Tile : 0;

        /// <summary>Tiles plus the two borders. The epsilon drops a sliver caused by rounding.</summary>
        public int Count => (int)MathF.Ceiling(Tiles - 0.001f) + 2;

        public Piece this[int index] => index == 0 ? Before : index == Count - 1 ? After : TileAt((index - 1) * Tile);

        /// <param name="start">Where the area begins.</param>
        /// <param name="lower">The sprite's left or bottom border, in pixels.</param>
        /// <param name="upper">The sprite's right or top border, in pixels.</param>
        /// <param name="source">Where the sprite begins in the texture, in pixels.</param>
        public static Axis Of(
            float start, float length, float lower, float upper, float source, float sourceLength, float textureLength)
        {
            // Borders wider than the area shrink proportionally.
            var squeeze = lower + upper > length ? length / (lower + upper) : 1;
            var (low, high) = (lower * squeeze, upper * squeeze);
            var inner = sourceLength - lower - upper;
            var middle = new Piece(
                start + low, length - low - high, (source + lower) / textureLength, inner / textureLength, Middle: true);
            return new Axis(
                new Piece(start, low, source / textureLength, lower / textureLength), middle,
                new Piece(start + length - high, high, (source + sourceLength - upper) / textureLength, upper / textureLength),
                middle.Length);
        }

        /// <summary>A length of zero or less leaves the middle stretched.</summary>
        public Axis Tiled(float length) => length > 0 ? this with { Tile = length } : this;

        Piece TileAt(float offset)
        {
            var length = MathF.Min(Tile, Middle.Length - offset);
            return Middle with { Start = Middle.Start + offset, Length = length, UvLength = Middle.UvLength * length / Tile };
        }
    }
}
