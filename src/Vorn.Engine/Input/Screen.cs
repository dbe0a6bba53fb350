namespace Vorn.Engine;

/// <summary>The render resolution, in pixels.</summary>
public sealed class Screen
{
    readonly IWindow window;

    internal Screen(IWindow window) => this.window = window;

    public int Width => window.Width;

    public int Height => window.Height;

    /// <summary>The safe area's inset from the top edge, which leaves room for a camera notch.</summary>
    public int SafeTop { get; set; }
}
