namespace Vorn.Engine;

/// <summary>Discs of all radii that boxes have at their corners, side by side in one texture.</summary>
sealed class GuiShapes
{
    const int Greatest = 16;
    const int Width = (Greatest * (Greatest + 1)) + Greatest;
    const int Height = 2 * Greatest;

    public Texture2D Texture { get; } = Draw();

    /// <summary>The texture's part with the disc of a radius; without one, a point that is filled.</summary>
    public static Rect Disc(int radius)
    {
        if (radius <= 0) return new Rect((Start(Greatest) + Greatest) / (float)Width, 0.5f, 0, 0);
        var known = Math.Min(radius, Greatest);
        return new Rect(Start(known) / (float)Width, 0, 2 * known / (float)Width, 2 * known / (float)Height);
    }

    // Behind the discs before it, with a clear column after each.
    static int Start(int radius) => (radius * (radius - 1)) + radius - 1;

    static Texture2D Draw()
    {
        var texture = new Texture2D(Width, Height, PixelFormat.Alpha);
        for (var radius = 1; radius <= Greatest; radius++)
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
        texture.Changed();
        return texture;
    }
}
