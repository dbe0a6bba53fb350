namespace Vorn.Engine;

/// <summary>What fingers, mouse and keyboard did, as one picture for each frame.</summary>
public sealed class Input
{
    internal Input(App app) => _ = app;

    /// <summary>Takes an event into the next frame's picture.</summary>
    internal void Take(in WindowEvent happened) => _ = happened;

    /// <summary>Makes the picture of the new frame from the events taken since the last one.</summary>
    internal void BeginFrame() { }
}
