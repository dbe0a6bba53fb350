using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Computes the bounds of emoji, links and underlines from a text layout.</summary>
static class InlineLayout
{
    /// <summary>Finds the bounds of a character range, one rectangle per line. Truncated characters are skipped.</summary>
    /// <param name="unit">Local units of the text per layout pixel.</param>
    public static void FindAreas(TextGenerator layout, int start, int length, float unit, List<Rect> areas)
    {
        areas.Clear();
        var lines = layout.Lines;
        var characters = layout.Characters;
        for (var i = 0; i < lines.Length; i++)
        {
            var lineEnd = i + 1 < lines.Length ? lines[i + 1].Start : layout.VisibleCount;
            var (first, last) = (Math.Max(start, lines[i].Start), Math.Min(start + length, lineEnd) - 1);
            if (first > last) continue;
            var left = characters[first].Position.X;
            var width = characters[last].Position.X + characters[last].Width - left;
            areas.Add(new Rect(left * unit, (lines[i].Top - lines[i].Height) * unit, width * unit, lines[i].Height * unit));
        }
    }

    /// <summary>Writes an emoji's corners, clockwise from the upper left, centred on its placeholders.</summary>
    /// <param name="sprite">Sprite size; only the aspect ratio is used.</param>
    public static void GetEmojiCorners(Span<Vector3> corners, Rect placeholders, float height, Vector2 sprite)
    {
        var size = new Vector2(sprite.X / sprite.Y, 1) * height * placeholders.Height;
        var min = placeholders.Center - (size / 2);
        var max = min + size;
        corners[0] = new Vector3(min.X, max.Y, 0);
        corners[1] = new Vector3(max, 0);
        corners[2] = new Vector3(max.X, min.Y, 0);
        corners[3] = new Vector3(min, 0);
    }

    /// <summary>Returns a link's underline, as thick as an underscore at this font size.</summary>
    /// <param name="name">Bounds of the link's text on one line.</param>
    public static Rect Underline(Rect name, int fontSize) => name with { Height = Math.Max(1, (fontSize + 8) / 16) };
}
