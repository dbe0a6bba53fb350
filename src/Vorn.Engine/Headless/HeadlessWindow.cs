namespace Vorn.Engine.Headless;

/// <summary>A window that nobody sees: tests push into it what a person would do.</summary>
public sealed class HeadlessWindow(int width = 720, int height = 1280) : IWindow
{
    readonly List<WindowEvent> waiting = [];

    public int Width => width;

    public int Height => height;

    public string Clipboard { get; set; } = "";

    public Rect? TextArea { get; private set; }

    /// <summary>As with a real window, text arrives only while it is being entered.</summary>
    public void Push(WindowEvent happened)
    {
        if (TextArea == null && happened.Kind is WindowEventKind.TextTyped or WindowEventKind.TextComposed) return;
        waiting.Add(happened);
    }

    public void Collect(List<WindowEvent> events)
    {
        events.AddRange(waiting);
        waiting.Clear();
    }

    public void Present() { }

    public void EnterText(Rect? area) => TextArea = area;

    public void Dispose() { }
}
