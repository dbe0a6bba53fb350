using System.Numerics;

namespace Vorn.Packing;

/// <summary>The strokes that shader/scene draws on a solid. Tiles to Masonry are the channels of scene/tex/strokes.</summary>
enum Surface
{
    Plain,
    Tiles,
    Rock,
    Bark,
    Masonry,

    /// <summary>The bark strokes in white, running along the tube.</summary>
    Water,
}

/// <summary>Packs a surface and the position of its ink lines into uv2, as shader/scene unpacks them.</summary>
static class SurfaceCode
{
    // Leaves room for face coordinates from -1 to 1.
    const float Stride = 4;

    /// <param name="crease">An ink line is drawn where it reaches -1 or 1.</param>
    public static Vector2 Smooth(Surface surface, float crease = 0) => new(((int)surface * Stride) + crease, 0);

    /// <param name="onFace">An ink line is drawn where a coordinate reaches -1 or 1.</param>
    public static Vector2 Faceted(Surface surface, Vector2 onFace) => new Vector2((int)surface * Stride, Stride) + onFace;
}
