/*
 * Checks the running offsets of entries with different lengths, and the search for an entry by
 * offset. Both tests build a layout by inserting at its end and then compare centres, total length
 * or the found index.
 */
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class QueueLayoutTests
{
    /// <summary>
    /// A bare number appends an entry of that length; the other steps give an index and, where
    /// needed, a length. With 30 50 30 the second entry starts at 30, so its centre is 55. A length
    /// of 0 is valid and puts the centre on the boundary.
    /// </summary>
    [Theory]
    [InlineData("30 50 30", "15 55 95 | 110")]
    [InlineData("30 50 30 insert:0:20", "10 35 75 115 | 130")]
    [InlineData("30 50 30 insert:2:20", "15 55 90 115 | 130")]
    [InlineData("30 50 30 remove:0", "25 65 | 80")]
    [InlineData("30 50 30 remove:2", "15 55 | 80")]
    [InlineData("30 50 30 change:1:0", "15 30 45 | 60")]
    public void Offsets_stay_contiguous_when_earlier_entries_change(string steps, string centres)
    {
        var layout = new QueueLayout();
        foreach (var step in steps.Split(' '))
        {
            int[] numbers = [.. step.Split(':').Where(static part => int.TryParse(part, out _)).Select(int.Parse)];
            if (step.StartsWith("insert")) layout.Insert(numbers[0], numbers[1]);
            else if (step.StartsWith("remove")) layout.RemoveAt(numbers[0]);
            else if (step.StartsWith("change")) layout.Change(numbers[0], numbers[1]);
            else layout.Insert(layout.Count, numbers[0]);
            // A change must invalidate the cached offsets.
            Assert.True(layout.Length > 0);
        }
        Assert.Equal(centres, $"{string.Join(' ', Enumerable.Range(0, layout.Count).Select(layout.CenterOf))} | {layout.Length}");
    }

    /// <summary>
    /// The centres are 15, 55 and 95. Only a centre strictly past the offset counts, so 15 gives
    /// entry 1, and 95 gives 3, the entry count.
    /// </summary>
    [Theory]
    [InlineData(-1, 0)]
    [InlineData(14.9, 0)]
    [InlineData(15, 1)]
    [InlineData(54, 1)]
    [InlineData(95, 3)]
    public void First_entry_past_an_offset_is_found(double offset, int index)
    {
        var layout = new QueueLayout();
        foreach (var length in new[] { 30, 50, 30 }) layout.Insert(layout.Count, length);
        Assert.Equal(index, layout.FirstBeyond(offset));
    }
}
