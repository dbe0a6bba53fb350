namespace Vorn.Engine;

/// <summary>The window or a headless substitute. The render resolution is fixed for the whole run.</summary>
public interface IWindow : IDisposable
{
    int Width { get; }

    int Height { get; }

    string Clipboard { get; set; }

    /// <summary>The screen area of the active text input; null if text input is off.</summary>
    Rect? TextArea { get; }

    /// <summary>Appends the events received since the last call.</summary>
    void PollEvents(List<WindowEvent> events);

    /// <summary>Shows the finished frame.</summary>
    void Present();

    /// <summary>Starts text input, with the IME window next to the area. Null stops text input.</summary>
    void SetTextInput(Rect? area);
}
