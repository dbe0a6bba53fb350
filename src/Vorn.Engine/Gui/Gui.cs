namespace Vorn.Engine;

/// <summary>The immediate GUI: components draw it anew in each pass, in pixels from the upper left corner.</summary>
public sealed class Gui
{
    readonly App app;

    internal Gui(App app) => this.app = app;

    /// <summary>Step 9 of a frame: one pass lays out, the next draws.</summary>
    internal void RunPasses()
    {
        app.World.Run(Hook.Gui);
        app.World.Run(Hook.Gui);
    }
}
