using System.Numerics;

namespace Vorn.Engine;

/// <summary>How wide the edges of a sliced sprite are, in pixels.</summary>
public readonly record struct Borders(float Left, float Bottom, float Right, float Top);

/// <summary>A part of a texture that is shown as one picture.</summary>
/// <param name="texture">Holds the pixels, often of many sprites.</param>
/// <param name="area">In pixels of the texture, from its lower left corner.</param>
/// <param name="pivot">As shares of the area.</param>
public sealed class Sprite(Texture texture, Rect area, Vector2 pivot, Borders borders = default) : Asset
{
    public Texture Texture { get; } = texture;
    public Rect Area { get; } = area;
    public Vector2 Pivot { get; } = pivot;
    public Borders Borders { get; } = borders;
}
