using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Underlines the links of an <see cref="InlineText"/>, and finds the link at a point.</summary>
sealed class InlineLinks
{
    readonly List<LinkSplitString> links = [];
    readonly TextGenerator underscore = new();

    /// <summary>Takes the links of a new text. They have no bounds until <see cref="CalcBoundsInfo"/> has run.</summary>
    public void Read(InlineMarkup markup)
    {
        links.Clear();
        links.AddRange(markup.splitList.OfType<LinkSplitString>());
    }

    /// <param name="point">In the text's local space.</param>
    public LinkSplitString? FindAt(Vector2 point) => links.Find(link => link.boxes.Exists(box => box.Contains(point)));

    /// <summary>Computes the links' bounds and adds their underlines to the text's geometry.</summary>
    public void CalcBoundsInfo(Text text, TextGenerator layout, Geometry toFill)
    {
        foreach (var link in links)
        {
            InlineLayout.FindAreas(layout, link.FirstCharacter, link.length, 1 / text.PixelsPerUnit, link.boxes);
            if (!link.showLine) continue;
            var color = HtmlColor.TryParse(link.lineColorStr, out var lineColor)
                ? ((Color)lineColor).WithAlpha(lineColor.A / 255f * text.Color.A)
                : text.Color;
            foreach (var box in link.boxes) AddLine(text, toFill, InlineLayout.Underline(box, text.Size), color);
        }
    }

    /// <summary>Stretches the underscore glyph, so that the underline is drawn in the same batch as the text.</summary>
    void AddLine(Text text, Geometry toFill, Rect line, Color color)
    {
        underscore.Populate("_", text.SettingsFor(line.Size) with { Breaks = null });
        var quad = underscore.Vertices;
        toFill.AddQuad(line, Rect.Between(quad[3].Uv, quad[1].Uv), color);
    }
}
