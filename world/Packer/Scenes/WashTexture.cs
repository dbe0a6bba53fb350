using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>The tiling texture of ground and water: fine noise in red, coarse noise in green, dots of moss in blue.</summary>
static class WashTexture
{
    public const string Path = "scene/tex/wash.repeat.png";

    const int Size = 512, MossCells = 8, DotsPerCell = 3;

    public static ImageData Paint() => ProceduralImage.Paint(Size, static uv => new Color(
        Noise.Fractal(uv * 16, octaves: 5, period: 16),
        Noise.Fractal((uv * 8) + new Vector2(3, 5), octaves: 5, period: 8),
        Moss(uv * MossCells),
        1));

    // Each cell has one group of short level dabs, which stays clear of the cell's border.
    static float Moss(Vector2 point)
    {
        var (column, row) = ((int)point.X, (int)point.Y);
        var (group, ink) = (new Vector2(column + 0.5f, row + 0.5f) + (Offset(0) * 0.45f), 0f);
        for (var dot = 1; dot <= DotsPerCell; dot++)
        {
            var fromDot = (point - group - (Offset(dot) * 0.32f)) / new Vector2(0.05f, 0.026f);
            ink = Math.Max(ink, Noise.Smoothstep(1.25f, 0.7f, fromDot.Length()));
        }
        return ink;

        Vector2 Offset(int index) =>
            new(Noise.Hash(column + (index * 17), row) - 0.5f, Noise.Hash(column, row + (index * 17) + 99) - 0.5f);
    }
}
