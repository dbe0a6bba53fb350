namespace Vorn.Engine;

/// <summary>
/// The texture that a font's glyphs are drawn into, packed in shelves of equal height. When it is full it is exchanged for a
/// larger one, and at its greatest size for an empty one; the old one stays as it was, for pictures that still show it.
/// </summary>
sealed class GlyphAtlas
{
    const int FirstSide = 1024, GreatestSide = 4096;

    // Shaders that outline a glyph look a few pixels beyond what is drawn: no neighbour may lie there.
    const int Gap = 1;

    // The lower left corner stays clear for characters that show nothing; beside it lies one full pixel for plain bars.
    const int CornerWidth = 16, CornerHeight = 8, FullX = 12, FullY = 4;

    /// <summary>The middle of a texel that is all covered.</summary>
    public static readonly Rect Full = new(FullX + 0.5f, FullY + 0.5f, 0, 0);

    readonly List<Shelf> shelves = [];
    int height;

    public GlyphAtlas() => Restart(FirstSide);

    public Texture2D Texture { get; private set; } = null!;

    /// <summary>Changes when glyphs are elsewhere than before.</summary>
    public int Stamp { get; private set; }

    public bool CanGrow => Texture.Width < GreatestSide;

    public bool TryPlace(int width, int height, out int x, out int y)
    {
        (x, y) = (0, 0);
        (width, height) = (width + Gap, height + Gap);
        for (var i = 0; i < shelves.Count; i++)
        {
            var shelf = shelves[i];
            if (height > shelf.Height || height < shelf.Height * 3 / 4 || shelf.Used + width > Texture.Width) continue;
            shelves[i] = shelf with { Used = shelf.Used + width };
            (x, y) = (shelf.Used, shelf.Y);
            return true;
        }
        if (width > Texture.Width || this.height + height > Texture.Height) return false;
        (x, y) = (0, this.height);
        shelves.Add(new Shelf(y, height, width));
        this.height += height;
        return true;
    }

    /// <summary>Doubles the sides; all glyphs keep their places.</summary>
    public void Grow()
    {
        var larger = new Texture2D(Texture.Width * 2, Texture.Height * 2, PixelFormat.Alpha);
        for (var y = 0; y < height; y++)
        {
            Texture.Pixels.AsSpan(y * Texture.Width, Texture.Width).CopyTo(larger.Pixels.AsSpan(y * larger.Width));
        }
        Use(larger);
    }

    /// <summary>Forgets all glyphs.</summary>
    public void Restart() => Restart(Texture.Width);

    void Restart(int side)
    {
        var empty = new Texture2D(side, side, PixelFormat.Alpha);
        empty.Pixels[(FullY * side) + FullX] = 255;
        shelves.Clear();
        shelves.Add(new Shelf(0, CornerHeight, CornerWidth));
        height = CornerHeight;
        Use(empty);
    }

    void Use(Texture2D texture)
    {
        Texture = texture;
        texture.Changed();
        Stamp++;
    }

    readonly record struct Shelf(int Y, int Height, int Used);
}
