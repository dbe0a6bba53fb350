namespace Vorn.Engine;

/// <summary>The most recent log lines, filtered by search text and kind. Rows are indices into the filtered list.</summary>
/// <param name="limit">Lines to keep. The list may grow 10% beyond this before it is trimmed.</param>
sealed class LogList(int limit)
{
    /// <summary>Row text is cut to this length, which is more than fits on screen.</summary>
    const int RowLength = 200;

    readonly List<Line> lines = [];
    readonly List<int> matches = [];
    readonly int[] counts = new int[Enum.GetValues<LogKind>().Length];
    readonly bool[] hidden = new bool[Enum.GetValues<LogKind>().Length];
    string search = "";

    /// <summary>Number of old lines discarded. Line numbers count from the first line ever added.</summary>
    int discardedLines;
    int discardedRows;

    /// <summary>Number of lines that match the filter.</summary>
    public int Count => matches.Count;

    public string Search
    {
        get => search;
        set
        {
            if (search == value) return;
            search = value;
            Refilter();
        }
    }

    /// <summary>Returns how many rows were discarded from the top since the last call.</summary>
    public int TakeDiscardedRows()
    {
        var rows = discardedRows;
        discardedRows = 0;
        return rows;
    }

    public int NumberAt(int row) => matches[row];

    public string TextAt(int row) => lines[matches[row] - discardedLines].Row;

    public LogEntry EntryAt(int row) => lines[matches[row] - discardedLines].Entry;

    public int CountOf(LogKind kind) => counts[(int)kind];

    public bool Shows(LogKind kind) => !hidden[(int)kind];

    public void Show(LogKind kind, bool shown)
    {
        if (Shows(kind) == shown) return;
        hidden[(int)kind] = !shown;
        Refilter();
    }

    public void Add(LogEntry entry)
    {
        if (lines.Count >= limit + (limit / 10)) DiscardOldest(lines.Count - limit + 1);
        lines.Add(new Line(entry, FirstLine(entry.Text)));
        counts[(int)entry.Kind]++;
        if (MatchesFilter(entry)) matches.Add(discardedLines + lines.Count - 1);
    }

    public void Clear()
    {
        DiscardOldest(lines.Count);
        discardedRows = 0;
    }

    void DiscardOldest(int count)
    {
        for (var i = 0; i < count; i++) counts[(int)lines[i].Entry.Kind]--;
        lines.RemoveRange(0, count);
        discardedLines += count;
        var removed = matches.BinarySearch(discardedLines);
        removed = removed < 0 ? ~removed : removed;
        matches.RemoveRange(0, removed);
        discardedRows += removed;
    }

    void Refilter()
    {
        discardedRows = 0;
        matches.Clear();
        for (var i = 0; i < lines.Count; i++)
        {
            if (MatchesFilter(lines[i].Entry)) matches.Add(discardedLines + i);
        }
    }

    bool MatchesFilter(in LogEntry entry) => Shows(entry.Kind) && entry.Text.Contains(search, StringComparison.OrdinalIgnoreCase);

    static string FirstLine(string text)
    {
        var end = text.AsSpan().IndexOfAny('\r', '\n');
        end = Math.Min(end < 0 ? text.Length : end, RowLength);
        return end == text.Length ? text : text[..end];
    }

    readonly record struct Line(LogEntry Entry, string Row);
}
