/*
 * Draws a full-screen log overlay from a LogList that is filled from the app's log on creation and
 * then by its Received event. Each OnGui pass draws the controls first, so a changed filter,
 * search or selection already counts for the list below them. DrawLines scrolls the rows and
 * passes a tap to Select, which stores the line's number and text. While a line is selected, the
 * list gives up the lower part of the screen to DrawDetails. Scroll position, selection and the
 * tapped row carry over between frames in fields.
 */
using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// On-screen log overlay. Lines are coloured by kind, and tapping one shows its full text and stack trace. It collects lines
/// while hidden too, and starts with the log's recent entries.
/// </summary>
public sealed class LogViewer : Component
{
    const int MaxLines = 10_000;

    /// <summary>Longer details are truncated, because laying them out is slow.</summary>
    const int MaxDetailLength = 8_000;

    readonly LogList list = new(MaxLines);
    readonly Filter[] filters =
    [
        new("信息", LogKind.Info), new("警告", LogKind.Warning), new("错误", LogKind.Error, LogKind.Assert, LogKind.Exception),
    ];
    /// <summary>
    /// Indexed by the numeric value of the kind, so the LogKind values must run from 0 without
    /// gaps.
    /// </summary>
    readonly GuiStyle[] rowStyles = new GuiStyle[Enum.GetValues<LogKind>().Length];
    GuiStyle caption = new(), button = new(), field = new(), text = new();

    /// <summary>UI scale: screen width divided by 720.</summary>
    float unit = 1;
    float offset, detailOffset;
    /// <summary>
    /// While true, the view follows new lines; DrawLines works it out again after each scroll.
    /// </summary>
    bool atEnd = true;

    /// <summary>The number of the line whose details are shown; -1 for none.</summary>
    int selected = -1;
    /// <summary>
    /// A copy of the text, so the details stay readable when a filter or search hides the selected
    /// line.
    /// </summary>
    string details = "";

    /// <summary>Row to keep in view when the list's height changes; -1 for none.</summary>
    int tapped = -1;

    public bool Shown { get; private set; }

    public void Show() => Shown = true;

    public void Close() => Shown = false;

    internal static Color ColorOf(LogKind kind) => kind switch
    {
        LogKind.Info => new Color(0.75f, 0.79f, 0.84f),
        LogKind.Warning => new Color(0.93f, 0.77f, 0.36f),
        _ => new Color(0.95f, 0.45f, 0.42f),
    };

    protected internal override void OnCreated()
    {
        foreach (var entry in App.Log.Recent) list.Add(entry);
        App.Log.Received += list.Add;
        // Read once, as the render resolution is fixed for the run. A width of 1080 gives a unit
        // of 1.5 and a caption size of 30.
        unit = App.Screen.Width / 720f;
        var (defaults, size) = (App.Gui.Styles, (int)(20 * unit));
        caption = defaults.Label with { Size = size };
        button = defaults.Button with { Size = size };
        field = defaults.TextField with { Size = size };
        text = defaults.Label with { Size = (int)(18 * unit), Wrap = true };
        for (var kind = 0; kind < rowStyles.Length; kind++)
        {
            rowStyles[kind] = text with { Wrap = false, Anchor = TextAnchor.MiddleLeft, Color = ColorOf((LogKind)kind) };
        }
    }

    /// <summary>
    /// Delegates compare by target and method, so this removes the handler added in OnCreated.
    /// </summary>
    protected internal override void OnDestroyed() => App.Log.Received -= list.Add;

    protected internal override void OnGui()
    {
        if (!Shown) return;
        var gui = App.Gui;
        gui.Depth = -1000;
        var screen = new Rect(0, 0, App.Screen.Width, App.Screen.Height);
        gui.BlockTouches(screen);
        gui.Label(screen, "", gui.Styles.Panel);

        var edge = 8 * unit;
        var top = App.Screen.SafeTop + edge;
        using (gui.Area(new Vector2(edge, top))) DrawControls(screen.Width - (2 * edge));
        var rest = Rect.Between(new Vector2(edge, top + (90 * unit)), screen.Max - new Vector2(edge));
        if (selected < 0)
        {
            DrawLines(rest);
            return;
        }
        var upper = rest with { Height = MathF.Round(rest.Height * 0.6f) };
        DrawLines(upper);
        DrawDetails(Rect.Between(new Vector2(rest.X, upper.Max.Y + edge), rest.Max));
    }

    void DrawControls(float width)
    {
        var gui = App.Gui;
        using (gui.Row())
        {
            foreach (var filter in filters)
            {
                // The first kind stands for the whole filter, and the result goes to each of its
                // kinds, which keeps errors, asserts and exceptions in step.
                var shown = gui.Toggle(list.Shows(filter.Kinds[0]), filter.CaptionFor(list), 130 * unit, caption);
                foreach (var kind in filter.Kinds) list.Show(kind, shown);
            }
            // Pushes the two buttons to the right edge: 570 is three toggles of 130 plus two
            // buttons of 90.
            gui.Gap(width - (570 * unit) - 16);
            if (gui.Button("清空", 90 * unit, button))
            {
                list.Clear();
                selected = -1;
            }
            if (gui.Button("关闭", 90 * unit, button)) Close();
        }
        gui.Gap(4 * unit);
        using (gui.Row())
        {
            gui.Label("搜索", 50 * unit, caption);
            list.Search = gui.TextField(list.Search, width - (50 * unit) - 4, field);
        }
    }

    void DrawLines(Rect area)
    {
        var gui = App.Gui;
        var height = MathF.Round(28 * unit);
        var length = list.Count * height;
        // Compensate for discarded lines so that the remaining ones do not move on screen.
        offset -= list.TakeDiscardedRows() * height;
        // Deliberately too far; the clamp below brings it back. With 100 rows of 28 in an area 560
        // high, 2800 becomes 2240.
        if (atEnd) offset = length;
        // Opening the details shrinks the list, so scroll down until the tapped row's bottom edge
        // fits. Row 24 at height 28 ends at 700, so an area 400 high needs an offset of at least
        // 300.
        if (tapped >= 0) offset = Math.Max(offset, ((tapped + 1) * height) - area.Height);
        offset = Math.Clamp(offset, 0, Math.Max(0, length - area.Height));
        tapped = -1;
        var press = gui.Scroll(area, ref offset, length);
        // The one pixel of slack absorbs rounding. A list shorter than the area also counts as
        // being at the end.
        atEnd = offset >= length - area.Height - 1;
        // Must follow the line above, because Select clears atEnd. With an offset of 2240 and rows
        // of 28, a tap 60 below the top hits row 82.
        if (press.Tapped) Select((int)((press.Position.Y - area.Y + offset) / height));

        using var clipped = gui.Clipped(area);
        // Starts at the first row that is at least partly visible and stops below the area, so the
        // cost depends on the screen and not on the log's length.
        for (var row = (int)(offset / height); row < list.Count && (row * height) - offset < area.Height; row++)
        {
            var rowArea = new Rect(area.X, area.Y + (row * height) - offset, area.Width, height);
            // Compared by number, because a line's row changes when lines are filtered or
            // discarded.
            if (list.NumberAt(row) == selected) gui.Label(rowArea, "", gui.Styles.Button);
            gui.Label(rowArea, list.TextAt(row), rowStyles[(int)list.EntryAt(row).Kind]);
        }
    }

    void DrawDetails(Rect area)
    {
        var gui = App.Gui;
        gui.Label(area, "", field);
        var inside = Rect.Between(area.Min + new Vector2(8 * unit), area.Max - new Vector2(8 * unit));
        var height = gui.Measure(details, text, inside.Width).Y;
        gui.Scroll(inside, ref detailOffset, height);
        using var clipped = gui.Clipped(inside);
        // The label has its full height and is shifted up by the scroll offset; the clip hides
        // what sticks out.
        gui.Label(inside with { Y = inside.Y - detailOffset, Height = height }, details, text);
    }

    /// <summary>A second tap on the same line hides its details.</summary>
    void Select(int row)
    {
        // A tap on the empty space below the last line lands here.
        if (row < 0 || row >= list.Count) return;
        var number = list.NumberAt(row);
        selected = number == selected ? -1 : number;
        var entry = list.EntryAt(row);
        details = entry.Stack == "" ? entry.Text : $"{entry.Text}\n\n{entry.Stack}";
        if (details.Length > MaxDetailLength) details = $"{details.AsSpan(0, MaxDetailLength)}…";
        detailOffset = 0;
        tapped = row;
        // Stops following new lines, which would otherwise scroll the tapped one away.
        atEnd = false;
    }

    /// <summary>A toggle for one or more log kinds, captioned with their line count.</summary>
    sealed class Filter(string name, params LogKind[] kinds)
    {
        string caption = "";
        /// <summary>
        /// No real count is -1, so the first call builds the caption even for zero lines.
        /// </summary>
        int counted = -1;

        public LogKind[] Kinds => kinds;

        /// <summary>
        /// Called every frame while the overlay is shown, so the string is rebuilt only when the
        /// sum over the kinds changes.
        /// </summary>
        public string CaptionFor(LogList list)
        {
            var count = 0;
            foreach (var kind in kinds) count += list.CountOf(kind);
            if (count != counted) caption = $"{name} {count}";
            counted = count;
            return caption;
        }
    }
}
