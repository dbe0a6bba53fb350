namespace Vorn.UI;

/// <summary>
/// Where the entries of a queue lie, one after the other and each with its own length. Places are in pixels from where the
/// queue begins. Only what a change has moved is summed up anew, and only once somebody asks for it.
/// </summary>
sealed class QueueLayout
{
    readonly List<float> lengths = [];
    // Running sums, up to the first entry that nobody has asked for.
    readonly List<double> ends = [];

    public int Count => lengths.Count;

    public double Length => BeginningOf(Count);

    public void Insert(int index, float length)
    {
        lengths.Insert(index, length);
        Forget(index);
    }

    public void Change(int index, float length)
    {
        lengths[index] = length;
        Forget(index);
    }

    public void RemoveAt(int index)
    {
        lengths.RemoveAt(index);
        Forget(index);
    }

    public void Clear()
    {
        lengths.Clear();
        ends.Clear();
    }

    /// <param name="index">Also the one that comes next.</param>
    public double BeginningOf(int index)
    {
        while (ends.Count < index) ends.Add((ends.Count > 0 ? ends[^1] : 0) + lengths[ends.Count]);
        return index > 0 ? ends[index - 1] : 0;
    }

    public double MiddleOf(int index) => BeginningOf(index) + (lengths[index] / 2);

    /// <summary>The first entry whose middle lies beyond a place, or the number of entries.</summary>
    public int FirstBeyond(double place)
    {
        var (from, to) = (0, Count);
        while (from < to)
        {
            var half = (from + to) / 2;
            if (MiddleOf(half) > place) to = half;
            else from = half + 1;
        }
        return from;
    }

    void Forget(int index)
    {
        if (ends.Count > index) ends.RemoveRange(index, ends.Count - index);
    }
}
