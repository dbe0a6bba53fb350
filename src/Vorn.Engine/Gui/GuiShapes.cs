namespace Vorn.Engine;

/// <summary>An atlas of discs, one per radius, used for the corners of rounded boxes.</summary>
sealed class GuiShapes
{
    const int MaxRadius = 16;
    const int Width = (MaxRadius * (MaxRadius + 1)) + MaxRadius;
    const int Height = 2 * MaxRadius;

    public Texture2D Texture { get; } = Draw();

    /// <summary>Returns the UVs of the disc with this radius; for radius 0, the UVs of an opaque point.</summary>
    public static Rect Disc(int radius)
    {
        if (radius <= 0) return new Rect((Start(MaxRadius) + MaxRadius) / (float)Width, 0.5f, 0, 0);
        var clamped = Math.Min(radius, MaxRadius);
        return new Rect(Start(clamped) / (float)Width, 0, 2 * clamped / (float)Width, 2 * clamped / (float)Height);
    }

    // X of a disc in the atlas. Discs are ordered by radius, each followed by one transparent column.
    static int Start(int radius) => (radius * (radius - 1)) + radius - 1;

    static Texture2D Draw()
    {
        var texture = new Texture2D(Width, Height, PixelFormat.Alpha);
        for (var radius = 1; radius <= MaxRadius; radius++)
        {
            for (var y = 0; y < 2 * radius; y++)
            {
                for (var x = 0; x < 2 * radius; x++)
                {
                    var distance = float.Hypot(x + 0.5f - radius, y + 0.5f - radius);
                    texture.Pixels[(y * Width) + Start(radius) + x] = (byte)(255 * Math.Clamp(radius + 0.5f - distance, 0, 1));
                }
            }
        }
        texture.MarkChanged();
        return texture;
    }
}
