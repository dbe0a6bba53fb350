using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Where the cells of a list lie. Lines of cells follow each other in the direction in which it scrolls, and a few cells, the
/// ring, serve for all entries. A place is the way from the edge where the list begins to the middle of a line, in pixels. It
/// is a double, as a hundred thousand entries are millions of pixels long.
/// </summary>
/// <param name="Area">The list's rectangle.</param>
/// <param name="Columns">That are seen; the ring has one line more.</param>
/// <param name="Rows">That are seen; the ring has one line more.</param>
/// <param name="Offset">From the edges to the first cell.</param>
/// <param name="Padding">Between cells.</param>
/// <param name="IsSideways">It scrolls from left to right, and its columns fill from below.</param>
/// <param name="IsMiddle">All lies around the middle and doesn't scroll.</param>
sealed record ListLayout(
    Rect Area, int Columns, int Rows, Vector2 Offset, Vector2 Padding, Vector2 MemberSize, bool IsSideways, bool IsMiddle)
{
    /// <summary>Cells in the ring.</summary>
    public int CellCount { get; } =
        IsMiddle ? Columns * Rows : IsSideways ? (Columns + 1) * Rows : Columns * (Rows + 1);

    int PerLine => Math.Max(1, IsSideways ? Rows : Columns);

    double Length => Along(Area.Size);

    double Size => Along(MemberSize);

    double Pitch => Along(Padding + MemberSize);

    double RingLength => CellCount / PerLine * Pitch;

    /// <summary>The place of the first line while the list isn't scrolled.</summary>
    double First => Along(Offset) + (Size / 2);

    /// <summary>The place of the last line when the list is scrolled to its end.</summary>
    double Last => Length - (Size / 2) + (IsSideways ? Offset.X : -Offset.Y);

    /// <param name="slot">Below 0 for what comes before the first entry, in a list that goes round.</param>
    public double PlaceOf(int slot) => First + (LineOf(slot) * Pitch);

    /// <summary>How far the list is scrolled when this entry is where the last one ends up; below 0 in a short list.</summary>
    public double ScrolledTo(int index) => PlaceOf(index) - Last;

    /// <summary>How far it has to go on to show the whole of a cell at this place, or its beginning if it is too large.</summary>
    public double StepTo(double place) => place - Math.Max(Math.Min(place, Last), First);

    /// <summary>
    /// How many rings a cell is beyond the part of the list that the ring has to cover. Above 0 it is past the end, and wanted
    /// before the beginning.
    /// </summary>
    public int RingsBeyond(double place)
    {
        if (IsMiddle || RingLength <= 0) return 0;
        // A ring that is too short for the view must not take a cell away from where it is seen.
        var end = Math.Max(RingLength, Length + Size) - (Size / 2);
        var beginning = Length - end;
        if (place > end) return (int)Math.Ceiling((place - end) / RingLength);
        return place < beginning ? -(int)Math.Ceiling((beginning - place) / RingLength) : 0;
    }

    /// <summary>The middle of a cell.</summary>
    /// <param name="count">Of the entries.</param>
    public Vector2 PositionOf(int slot, int count, double scrolled)
    {
        if (IsMiddle) return InMiddle(slot, count > 0 ? count : CellCount);
        var place = (float)(PlaceOf(slot) - scrolled);
        var inLine = slot - (LineOf(slot) * PerLine);
        var (pitch, half) = (Padding + MemberSize, MemberSize / 2);
        return IsSideways
            ? new Vector2(Area.X + place, Area.Y - Offset.Y + half.Y + (inLine * pitch.Y))
            : new Vector2(Area.X + Offset.X + half.X + (inLine * pitch.X), Area.Top - place);
    }

    Vector2 InMiddle(int slot, int count)
    {
        if (count < 1 || Columns < 1) return Area.Center;
        var columns = Math.Min(count, Columns);
        var rows = (count + Columns - 1) / Columns;
        var (row, column) = Math.DivRem(slot, columns);
        var fromMiddle = new Vector2(column - ((columns - 1) / 2f), ((rows - 1) / 2f) - row);
        return Area.Center + (fromMiddle * (Padding + MemberSize));
    }

    int LineOf(int slot) => (int)Math.Floor((double)slot / PerLine);

    float Along(Vector2 way) => IsSideways ? way.X : way.Y;
}
