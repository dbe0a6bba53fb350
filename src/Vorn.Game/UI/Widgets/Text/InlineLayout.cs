using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Where emoji, links and their lines lie in a text that was laid out.</summary>
static class InlineLayout
{
    /// <summary>Finds the areas that some characters cover, one for each line that they stand on. Hidden ones cover none.</summary>
    /// <param name="unit">How long a pixel of the layout is in the text's own space.</param>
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

    /// <summary>The corners of an emoji, clockwise from the upper left one: in the middle of its placeholders.</summary>
    /// <param name="sprite">Its size, of which only the shape counts.</param>
    public static void Place(Span<Vector3> corners, Rect placeholders, float height, Vector2 sprite)
    {
        var size = new Vector2(sprite.X / sprite.Y, 1) * height * placeholders.Height;
        var min = placeholders.Center - (size / 2);
        var max = min + size;
        corners[0] = new Vector3(min.X, max.Y, 0);
        corners[1] = new Vector3(max, 0);
        corners[2] = new Vector3(max.X, min.Y, 0);
        corners[3] = new Vector3(min, 0);
    }

    /// <summary>The line below a name, as thick as an underscore of that size.</summary>
    /// <param name="name">What it covers on one line of the text.</param>
    public static Rect Underline(Rect name, int fontSize) => name with { Height = Math.Max(1, (fontSize + 8) / 16) };
}
