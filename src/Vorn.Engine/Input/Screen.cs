namespace Vorn.Engine;

/// <summary>The picture that the program draws, in pixels.</summary>
public sealed class Screen
{
    readonly IWindow window;

    internal Screen(IWindow window) => this.window = window;

    public int Width => window.Width;

    public int Height => window.Height;

    /// <summary>Where the part begins, counted from the upper edge, that no camera notch covers.</summary>
    public int SafeTop { get; set; }
}
