namespace Vorn.Engine.Headless;

/// <summary>An invisible window into which tests push input events.</summary>
public sealed class HeadlessWindow(int width = 720, int height = 1280) : IWindow
{
    readonly List<WindowEvent> pending = [];

    public int Width => width;

    public int Height => height;

    public string Clipboard { get; set; } = "";

    public Rect? TextArea { get; private set; }

    /// <summary>As with a real window, text events are dropped unless text input is active.</summary>
    public void Push(WindowEvent windowEvent)
    {
        if (TextArea == null && windowEvent.Kind is WindowEventKind.TextTyped or WindowEventKind.TextComposed) return;
        pending.Add(windowEvent);
    }

    public void PollEvents(List<WindowEvent> events)
    {
        events.AddRange(pending);
        pending.Clear();
    }

    public void Present() { }

    public void SetTextInput(Rect? area) => TextArea = area;

    public void Dispose() { }
}
