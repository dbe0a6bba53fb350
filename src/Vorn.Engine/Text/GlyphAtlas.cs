namespace Vorn.Engine;

/// <summary>
/// A font's glyph texture, filled by shelf packing. When full it is replaced by a larger texture or, at the maximum size, by
/// an empty one. The old texture is left unchanged for geometry that still refers to it.
/// </summary>
sealed class GlyphAtlas
{
    const int InitialSize = 1024, MaxSize = 4096;

    // Outline shaders sample slightly outside a glyph and must not pick up its neighbour.
    const int Gap = 1;

    // The lower left corner is reserved: transparent for invisible characters, plus one opaque texel for solid bars.
    const int CornerWidth = 16, CornerHeight = 8, OpaqueX = 12, OpaqueY = 4;

    /// <summary>The centre of the opaque texel.</summary>
    public static readonly Rect OpaqueTexel = new(OpaqueX + 0.5f, OpaqueY + 0.5f, 0, 0);

    readonly List<Shelf> shelves = [];
    int height;

    public GlyphAtlas() => Restart(InitialSize);

    public Texture2D Texture { get; private set; } = null!;

    /// <summary>Changes whenever the texture is replaced, which invalidates UVs.</summary>
    public int Stamp { get; private set; }

    public bool CanGrow => Texture.Width < MaxSize;

    public bool TryAllocate(int width, int height, out int x, out int y)
    {
        x = 0;
        y = 0;
        width += Gap;
        height += Gap;
        for (var i = 0; i < shelves.Count; i++)
        {
            var shelf = shelves[i];
            if (height > shelf.Height || height < shelf.Height * 3 / 4 || shelf.Used + width > Texture.Width) continue;
            shelves[i] = shelf with { Used = shelf.Used + width };
            x = shelf.Used;
            y = shelf.Y;
            return true;
        }
        if (width > Texture.Width || this.height + height > Texture.Height) return false;
        x = 0;
        y = this.height;
        shelves.Add(new Shelf(y, height, width));
        this.height += height;
        return true;
    }

    /// <summary>Doubles the width and height. Glyphs keep their texel positions.</summary>
    public void Grow()
    {
        var larger = new Texture2D(Texture.Width * 2, Texture.Height * 2, PixelFormat.Alpha);
        for (var y = 0; y < height; y++)
        {
            Texture.Pixels.AsSpan(y * Texture.Width, Texture.Width).CopyTo(larger.Pixels.AsSpan(y * larger.Width));
        }
        Use(larger);
    }

    /// <summary>Switches to an empty texture of the same size.</summary>
    public void Restart() => Restart(Texture.Width);

    void Restart(int side)
    {
        var empty = new Texture2D(side, side, PixelFormat.Alpha);
        empty.Pixels[(OpaqueY * side) + OpaqueX] = 255;
        shelves.Clear();
        shelves.Add(new Shelf(0, CornerHeight, CornerWidth));
        height = CornerHeight;
        Use(empty);
    }

    void Use(Texture2D texture)
    {
        Texture = texture;
        texture.MarkChanged();
        Stamp++;
    }

    readonly record struct Shelf(int Y, int Height, int Used);
}
