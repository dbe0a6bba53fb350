/*
 * Checks the arithmetic that places list cells, without a panel or stage. Make builds a layout of
 * 100 x 100 cells in a 1000 x 1000 area, and the tests ask it for positions, for the wraps that
 * bring a cell back into view and for scroll distances. Scrolling layouts have one spare row or
 * column, centred ones do not.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class ListLayoutTests
{
    static readonly Rect Area = new(0, 0, 1000, 1000);

    static ListLayout Make(
        int columns, int rows, bool sideways = false, bool middle = false, float offset = 0, float padding = 0) =>
        new(Area, columns, rows, new Vector2(offset), new Vector2(padding), new Vector2(100), sideways, middle);

    [Theory]
    // Rows fill left to right, then downwards; columns fill bottom to top, then to the right.
    [InlineData(2, 4, false, false, 10, "60,940 170,940 60,830", 0)]
    [InlineData(3, 2, true, false, 8, "60,40 60,150 170,40", 0)]
    // Centred: one cell, two cells, and a second row that starts below the first.
    [InlineData(3, 2, false, true, 6, "500,500", 1)]
    [InlineData(3, 2, false, true, 6, "445,500 555,500", 2)]
    [InlineData(3, 2, true, true, 6, "390,555 500,555 610,555 390,445", 4)]
    public void Cells_are_positioned_as_described(
        int columns, int rows, bool sideways, bool middle, int cells, string positions, int count)
    {
        // A step between cells is 110 pixels, and the first centre is 60 from the left: 10 offset
        // plus half a cell. The 2 x 4 case has (4 + 1) * 2 = 10 cells.
        var layout = Make(columns, rows, sideways, middle, offset: 10, padding: 10);
        var slots = Enumerable.Range(0, positions.Split(' ').Length).Select(slot => layout.PositionOf(slot, count, 0));
        Assert.Equal(positions, string.Join(' ', slots.Select(static at => $"{at.X:0},{at.Y:0}")));
        Assert.Equal(cells, layout.CellCount);
    }

    [Theory]
    // A ring of eleven cells is 1100 long.
    [InlineData(-50, 0)]
    [InlineData(-51, -1)]
    [InlineData(-1151, -2)]
    [InlineData(1050, 0)]
    [InlineData(1051, 1)]
    [InlineData(1_000_000_051, 909_091)]
    public void Cell_wraps_by_whole_ring_lengths_once_out_of_view(double offset, int rings)
    {
        // A cell is out of view when its centre is more than half a cell outside the area. At
        // -1151 one ring leads to -51, still outside, so two are needed. Centred layouts do not
        // wrap.
        Assert.Equal(rings, Make(1, 10).RingsBeyond(offset));
        Assert.Equal(0, Make(1, 10, middle: true).RingsBeyond(offset));
    }

    [Fact]
    public void Too_short_ring_does_not_move_visible_cells()
    {
        // Six cells make a ring of 600, shorter than the area, so wrapping a visible cell would
        // move it elsewhere within view.
        var layout = Make(1, 5);
        for (var offset = -40; offset <= 1040; offset += 10) Assert.Equal(0, layout.RingsBeyond(offset));
    }

    [Fact]
    public void Positions_keep_their_precision_far_down_a_list()
    {
        var layout = Make(1, 10, padding: 0.3f);
        // The last entry lies about 1,003,000,000 pixels down, where neighbouring floats are 64
        // apart, so the scroll must be subtracted before rounding to float.
        var scrolled = layout.ScrollOffsetFor(10_000_000);
        Assert.Equal(50, layout.PositionOf(10_000_000, 10_000_001, scrolled).Y, 3);
        Assert.Equal(150.3, layout.PositionOf(9_999_999, 10_000_001, scrolled).Y, 3);
    }

    /// <summary>
    /// With an offset of 20, a centre is in view from 70 to 930. From 1000 the step is therefore
    /// 70, and from -100 it is -170.
    /// </summary>
    [Theory]
    [InlineData(false, 70, 0)]
    [InlineData(false, 500, 0)]
    [InlineData(false, 1000, 70)]
    [InlineData(false, -100, -170)]
    // In a horizontal list, the last cell overshoots the edge by the offset.
    [InlineData(true, 1000, 30)]
    public void Entry_scrolls_into_view_by_the_shortest_distance(bool sideways, double offset, double step) =>
        Assert.Equal(step, Make(1, 1, sideways, offset: 20).StepTo(offset), 3);
}
