namespace Vorn.UI;

/// <summary>
/// Computes the offsets of a queue's variable-length entries, in pixels from the start of the queue. Prefix sums are computed
/// lazily, and a change invalidates only those from the changed entry on.
/// </summary>
sealed class QueueLayout
{
    readonly List<float> lengths = [];
    // Prefix sums of the lengths, as far as they have been computed.
    readonly List<double> ends = [];

    public int Count => lengths.Count;

    public double Length => StartOf(Count);

    public void Insert(int index, float length)
    {
        lengths.Insert(index, length);
        InvalidateFrom(index);
    }

    public void Change(int index, float length)
    {
        lengths[index] = length;
        InvalidateFrom(index);
    }

    public void RemoveAt(int index)
    {
        lengths.RemoveAt(index);
        InvalidateFrom(index);
    }

    public void Clear()
    {
        lengths.Clear();
        ends.Clear();
    }

    /// <param name="index">May equal <see cref="Count"/>, which gives the total length.</param>
    public double StartOf(int index)
    {
        while (ends.Count < index) ends.Add((ends.Count > 0 ? ends[^1] : 0) + lengths[ends.Count]);
        return index > 0 ? ends[index - 1] : 0;
    }

    public double CenterOf(int index) => StartOf(index) + (lengths[index] / 2);

    /// <summary>Returns the index of the first entry whose center is past the offset, or else <see cref="Count"/>.</summary>
    public int FirstBeyond(double offset)
    {
        var (from, to) = (0, Count);
        while (from < to)
        {
            var mid = (from + to) / 2;
            if (CenterOf(mid) > offset) to = mid;
            else from = mid + 1;
        }
        return from;
    }

    void InvalidateFrom(int index)
    {
        if (ends.Count > index) ends.RemoveRange(index, ends.Count - index);
    }
}
