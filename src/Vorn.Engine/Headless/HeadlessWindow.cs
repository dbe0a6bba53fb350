namespace Vorn.Engine.Headless;

/// <summary>A window that nobody sees: tests push into it what a person would do.</summary>
public sealed class HeadlessWindow(int width = 720, int height = 1280) : IWindow
{
    readonly List<WindowEvent> waiting = [];

    public int Width => width;

    public int Height => height;

    public string Clipboard { get; set; } = "";

    /// <summary>Where text is being entered, if it is.</summary>
    public Rect? TextArea { get; private set; }

    public void Push(WindowEvent happened) => waiting.Add(happened);

    public void Collect(List<WindowEvent> events)
    {
        events.AddRange(waiting);
        waiting.Clear();
    }

    public void Present() { }

    public void EnterText(Rect? area) => TextArea = area;

    public void Dispose() { }
}
