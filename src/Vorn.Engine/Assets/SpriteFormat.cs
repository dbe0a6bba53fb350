/*
 * Packs a sprite as a fixed 40-byte header followed by a texture reference that fills the rest, so
 * the reference needs no length of its own. Read takes the floats by position, so their order must
 * stay the same as in Write.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Vorn.Engine;

/// <summary>The bundle format of a sprite: ten floats (area, pivot, borders), then the texture reference in UTF-8.</summary>
public static class SpriteFormat
{
    const int HeaderLength = 10 * sizeof(float);

    public static byte[] Write(string texture, Rect area, Vector2 pivot, Borders borders)
    {
        ReadOnlySpan<float> numbers =
        [
            area.X, area.Y, area.Width, area.Height, pivot.X, pivot.Y, borders.Left, borders.Bottom, borders.Right, borders.Top,
        ];
        return [.. MemoryMarshal.AsBytes(numbers), .. Encoding.UTF8.GetBytes(texture)];
    }

    internal static Sprite Read(AssetInput input)
    {
        var data = input.Read();
        // Guards the slice below. A file of exactly 40 bytes passes and yields an empty reference.
        if (data.Length < HeaderLength) throw new InvalidDataException("its data ends too soon");
        var n = MemoryMarshal.Cast<byte, float>(data.AsSpan(0, HeaderLength));
        var reference = Encoding.UTF8.GetString(data, HeaderLength, data.Length - HeaderLength);
        var texture = (Texture?)input.Find(reference, typeof(Texture));
        // A sprite can't do without its texture, so a failed lookup fails the whole sprite, unlike
        // in a material.
        if (texture == null) throw new InvalidDataException($"there is no texture '{reference}'");
        var (area, pivot) = (new Rect(n[0], n[1], n[2], n[3]), new Vector2(n[4], n[5]));
        return new Sprite(texture, area, pivot, new Borders(n[6], n[7], n[8], n[9]));
    }
}
