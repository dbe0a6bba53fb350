namespace Vorn.Engine;

/// <summary>The window, or what stands in for it. The picture's size stays the same for the whole run.</summary>
public interface IWindow : IDisposable
{
    int Width { get; }

    int Height { get; }

    string Clipboard { get; set; }

    /// <summary>Where text is being entered; null while none is.</summary>
    Rect? TextArea { get; }

    /// <summary>Adds what has happened since the last call.</summary>
    void Collect(List<WindowEvent> events);

    /// <summary>Shows the finished picture.</summary>
    void Present();

    /// <summary>Lets text be typed; an input method opens its window beside the area. Null ends it.</summary>
    void EnterText(Rect? area);
}
