using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Computes the positions of a list's cells. Cells are arranged in lines along the scroll direction, and a small set of cells,
/// the "ring", is reused for all entries. An offset is the distance in pixels from the list's starting edge to the center of
/// a line. Offsets are doubles because a hundred thousand entries span millions of pixels.
/// </summary>
/// <param name="Area">The list's rectangle.</param>
/// <param name="Columns">Visible columns. The ring has one extra line in the scroll direction.</param>
/// <param name="Rows">Visible rows.</param>
/// <param name="Offset">The margin between the list's edges and the first cell.</param>
/// <param name="Padding">The spacing between cells.</param>
/// <param name="IsSideways">Scrolls horizontally; columns fill from the bottom up.</param>
/// <param name="IsMiddle">Centers the cells and disables scrolling.</param>
sealed record ListLayout(
    Rect Area, int Columns, int Rows, Vector2 Offset, Vector2 Padding, Vector2 MemberSize, bool IsSideways, bool IsMiddle)
{
    /// <summary>The number of cells in the ring.</summary>
    public int CellCount { get; } =
        IsMiddle ? Columns * Rows : IsSideways ? (Columns + 1) * Rows : Columns * (Rows + 1);

    int PerLine => Math.Max(1, IsSideways ? Rows : Columns);

    double Length => Along(Area.Size);

    double Size => Along(MemberSize);

    double Pitch => Along(Padding + MemberSize);

    double RingLength => CellCount / PerLine * Pitch;

    /// <summary>The offset of the first line when the list is not scrolled.</summary>
    double First => Along(Offset) + (Size / 2);

    /// <summary>The offset of the last line when the list is scrolled to its end.</summary>
    double Last => Length - (Size / 2) + (IsSideways ? Offset.X : -Offset.Y);

    /// <param name="slot">May be negative in a looping list.</param>
    public double OffsetOf(int slot) => First + (LineOf(slot) * Pitch);

    /// <summary>The scroll offset that aligns this entry with the viewport's end; negative in a short list.</summary>
    public double ScrollOffsetFor(int index) => OffsetOf(index) - Last;

    /// <summary>The scroll step that fully reveals a cell at this offset, or its start if the cell is too large.</summary>
    public double StepTo(double offset) => offset - Math.Max(Math.Min(offset, Last), First);

    /// <summary>
    /// Returns by how many ring lengths a cell is outside the range that the ring must cover. A positive result means that it is
    /// past the end and should move toward the start.
    /// </summary>
    public int RingsBeyond(double offset)
    {
        if (IsMiddle || RingLength <= 0) return 0;
        // If the ring is shorter than the viewport, don't move a cell that is still visible.
        var end = Math.Max(RingLength, Length + Size) - (Size / 2);
        var beginning = Length - end;
        if (offset > end) return (int)Math.Ceiling((offset - end) / RingLength);
        return offset < beginning ? -(int)Math.Ceiling((beginning - offset) / RingLength) : 0;
    }

    /// <summary>Returns the position of a cell's center.</summary>
    /// <param name="count">The number of entries.</param>
    public Vector2 PositionOf(int slot, int count, double scrolled)
    {
        if (IsMiddle) return CenteredPositionOf(slot, count > 0 ? count : CellCount);
        var offset = (float)(OffsetOf(slot) - scrolled);
        var inLine = slot - (LineOf(slot) * PerLine);
        var (pitch, half) = (Padding + MemberSize, MemberSize / 2);
        return IsSideways
            ? new Vector2(Area.X + offset, Area.Y - Offset.Y + half.Y + (inLine * pitch.Y))
            : new Vector2(Area.X + Offset.X + half.X + (inLine * pitch.X), Area.Top - offset);
    }

    Vector2 CenteredPositionOf(int slot, int count)
    {
        if (count < 1 || Columns < 1) return Area.Center;
        var columns = Math.Min(count, Columns);
        var rows = (count + Columns - 1) / Columns;
        var (row, column) = Math.DivRem(slot, columns);
        var fromCenter = new Vector2(column - ((columns - 1) / 2f), ((rows - 1) / 2f) - row);
        return Area.Center + (fromCenter * (Padding + MemberSize));
    }

    int LineOf(int slot) => (int)Math.Floor((double)slot / PerLine);

    float Along(Vector2 vector) => IsSideways ? vector.X : vector.Y;
}
