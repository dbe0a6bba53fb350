namespace Vorn.Engine;

/// <summary>The newest lines of a log, and those of them that a search and the chosen kinds leave.</summary>
/// <param name="limit">It keeps at least as many lines, and a tenth more at most.</param>
sealed class LogList(int limit)
{
    /// <summary>More characters than a row can show.</summary>
    const int RowLength = 200;

    readonly List<Line> lines = [];
    readonly List<int> found = [];
    readonly int[] counts = new int[Enum.GetValues<LogKind>().Length];
    readonly bool[] hidden = new bool[Enum.GetValues<LogKind>().Length];
    string search = "";

    /// <summary>How many lines have been forgotten. A line's number counts from the first one ever taken.</summary>
    int forgotten;
    int movedUp;

    /// <summary>Of the lines found.</summary>
    public int Count => found.Count;

    public string Search
    {
        get => search;
        set
        {
            if (search == value) return;
            search = value;
            FindAll();
        }
    }

    /// <summary>By how many rows the lines found have moved up since the last call, as older ones were forgotten.</summary>
    public int TakeMovedUp()
    {
        var rows = movedUp;
        movedUp = 0;
        return rows;
    }

    public int NumberAt(int row) => found[row];

    public string TextAt(int row) => lines[found[row] - forgotten].Row;

    public LogEntry EntryAt(int row) => lines[found[row] - forgotten].Entry;

    public int CountOf(LogKind kind) => counts[(int)kind];

    public bool Shows(LogKind kind) => !hidden[(int)kind];

    public void Show(LogKind kind, bool shown)
    {
        if (Shows(kind) == shown) return;
        hidden[(int)kind] = !shown;
        FindAll();
    }

    public void Add(LogEntry entry)
    {
        if (lines.Count >= limit + (limit / 10)) ForgetOldest(lines.Count - limit + 1);
        lines.Add(new Line(entry, FirstLine(entry.Text)));
        counts[(int)entry.Kind]++;
        if (Fits(entry)) found.Add(forgotten + lines.Count - 1);
    }

    public void Clear()
    {
        ForgetOldest(lines.Count);
        movedUp = 0;
    }

    void ForgetOldest(int count)
    {
        for (var i = 0; i < count; i++) counts[(int)lines[i].Entry.Kind]--;
        lines.RemoveRange(0, count);
        forgotten += count;
        var gone = found.BinarySearch(forgotten);
        gone = gone < 0 ? ~gone : gone;
        found.RemoveRange(0, gone);
        movedUp += gone;
    }

    void FindAll()
    {
        movedUp = 0;
        found.Clear();
        for (var i = 0; i < lines.Count; i++)
        {
            if (Fits(lines[i].Entry)) found.Add(forgotten + i);
        }
    }

    bool Fits(in LogEntry entry) => Shows(entry.Kind) && entry.Text.Contains(search, StringComparison.OrdinalIgnoreCase);

    static string FirstLine(string text)
    {
        var end = text.AsSpan().IndexOfAny('\r', '\n');
        end = Math.Min(end < 0 ? text.Length : end, RowLength);
        return end == text.Length ? text : text[..end];
    }

    readonly record struct Line(LogEntry Entry, string Row);
}
