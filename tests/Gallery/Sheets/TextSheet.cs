/*
 * Lays out a fixed page: a wrapped paragraph, a line of rich-text tags, an outlined heading and
 * four samples whose boxes are sized from their own measurements. PutMeasured hands a shared y
 * from sample to sample and collects the samples, but not their labels, in Measured.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Text rendering: wrapped Chinese, rich text, outlines and preferred sizes.</summary>
sealed class TextSheet : Sheet
{
    const string Story =
        "晋太元中，武陵人捕鱼为业。缘溪行，忘路之远近。忽逢<color=#b5432f>桃花林</color>，夹岸数百步，中无杂树，" +
        "芳草鲜美，落英缤纷。渔人甚异之，复前行，欲穷其林。";

    public Text Paragraph { get; private set; } = null!;

    /// <summary>Texts whose nodes have exactly their preferred size.</summary>
    public List<Text> Measured { get; } = [];

    public override void Build(Transform area)
    {
        area.PutImage("paper", new Rect(0, 690, 620, 270), Art.Common("panel"), ImageType.Sliced);
        Paragraph = area.PutText(new Rect(45, 720, 530, 204), 30, Story);
        Paragraph.LineSpacing = 1.35f;

        // The colour tags cover three spellings of a value: bare hex, quoted hex and a name.
        area.PutText(new Rect(0, 610, 620, 50), 28, "<b>粗体</b>  <i>斜体</i>  <size=40>大</size><size=20>小</size>  " +
            "<color=#4a8271>青玉</color>  <color='#b5432f'>朱砂</color>  <color=goldenrod>gold</color>", TextAnchor.MiddleCenter);

        area.PutImage("water", new Rect(0, 400, 620, 180), Art.Common("button"), ImageType.Sliced);
        var outlined = area.PutText(new Rect(0, 400, 620, 176), 110, "山高水长", TextAnchor.MiddleCenter);
        outlined.Style = FontStyle.Bold;
        outlined.Color = Palette.Paper;
        outlined.Material = Art.Find<Material>("outline");

        var y = 350f;
        PutMeasured(area, ref y, 16, "量到像素");
        PutMeasured(area, ref y, 24, "jade 玉 0.25");
        PutMeasured(area, ref y, 36, "一行\n两行 Qgj|");
        PutMeasured(area, ref y, 60, "国 Wm");
    }

    /// <summary>Adds a text at its preferred size, with a one-pixel frame just outside its bounds.</summary>
    void PutMeasured(Transform area, ref float y, int size, string content)
    {
        // The rectangle starts empty because the preferred size is known only once the content and
        // font size are set.
        var text = area.PutText(default, size, content);
        var rect = text.Transform.Rect!;
        rect.SetWidth(text.PreferredWidth);
        rect.SetHeight(text.PreferredHeight);
        var (width, height) = (rect.Size.X, rect.Size.Y);
        // Lowered before the text is placed, so y ends at this text's own position and the next
        // one keeps a gap of 14: a height of 36 takes y from 350 to 300.
        y -= height + 14;
        rect.Position = new Vector2(20, y);
        Measured.Add(text);
        // The horizontal edges are 2 wider so that they cover the corners. At width 100 the
        // vertical edges lie at x 19 and 120, which leaves the text's own 20 to 120 uncovered.
        ReadOnlySpan<Rect> edges =
        [
            new(19, y - 1, width + 2, 1), new(19, y + height, width + 2, 1), new(19, y, 1, height), new(20 + width, y, 1, height),
        ];
        foreach (var edge in edges) area.PutImage("edge", edge, null).Color = Palette.Cinnabar;
        var label = area.PutText(new Rect(350, y, 250, height), 18, $"{width:0.##} × {height}", TextAnchor.MiddleLeft);
        label.Color = Palette.WetInk;
    }
}
