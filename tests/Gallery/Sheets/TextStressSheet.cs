/*
 * Fills a grid with text components once, then gives each of them a new number and colour in every
 * update.
 */
using System.Globalization;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Stress test: 2,000 text components that all change every frame.</summary>
sealed class TextStressSheet : Sheet
{
    const int Columns = 25, Rows = 80;
    const float ColumnWidth = 24.8f, RowHeight = 12;

    /// <summary>
    /// Built once, so that the updates pick ready strings instead of formatting new ones.
    /// </summary>
    static readonly string[] Numbers =
        [.. Enumerable.Range(0, 1000).Select(static i => i.ToString("000", CultureInfo.InvariantCulture))];

    readonly Text[] texts = new Text[Columns * Rows];

    public override void Build(Transform area)
    {
        for (var i = 0; i < texts.Length; i++)
        {
            // Index 27 is column 2 of row 1, at x 49.6 and y 958.
            var (x, y) = (i % Columns * ColumnWidth, 970 - (i / Columns * RowHeight));
            texts[i] = area.PutText(new Rect(x, y, ColumnWidth, RowHeight), 11, "", TextAnchor.MiddleCenter);
        }
    }

    protected override void OnUpdate()
    {
        var frame = App.Clock.Frame;
        for (var i = 0; i < texts.Length; i++)
        {
            var (x, y) = (i % Columns, i / Columns);
            // Colour waves that move across the grid.
            var height = MathF.Sin((x * 0.35f) + (frame * 0.05f)) + MathF.Cos((y * 0.12f) - (frame * 0.03f));
            // Neighbours in a row are 7 apart; 999 is followed by 000.
            texts[i].Content = Numbers[(frame + (i * 7)) % Numbers.Length];
            // The sum of sine and cosine lies between -2 and 2, which this maps to 0 to 1.
            texts[i].Color = Color.Lerp(Palette.Cinnabar, Palette.Porcelain, (height + 2) / 4);
        }
    }
}
