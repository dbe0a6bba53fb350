using System.Numerics;

namespace Vorn.Engine;

/// <summary>The border widths of a nine-sliced sprite, in pixels.</summary>
public readonly record struct Borders(float Left, float Bottom, float Right, float Top);

/// <summary>A rectangular region of a texture.</summary>
/// <param name="texture">Often an atlas shared by many sprites.</param>
/// <param name="area">In texture pixels, with the origin at the lower left.</param>
/// <param name="pivot">Relative to the area, from 0 to 1.</param>
public sealed class Sprite(Texture texture, Rect area, Vector2 pivot, Borders borders = default) : Asset
{
    public Texture Texture { get; } = texture;
    public Rect Area { get; } = area;
    public Vector2 Pivot { get; } = pivot;
    public Borders Borders { get; } = borders;
}
