using System.Numerics;

namespace Vorn.Engine;

public enum GuiPass
{
    /// <summary>Measures the layout that the next pass draws.</summary>
    Layout,

    /// <summary>Draws the controls and handles touch and keyboard input.</summary>
    Draw,
}

/// <summary>
/// Immediate-mode GUI. Components redraw it in every pass from <see cref="Component.OnGui"/>, in pixels from the upper left
/// corner of the screen, y down. A control is identified by its index among controls of the same kind, so it needs no name
/// and passes may draw different controls.
/// </summary>
public sealed partial class Gui
{
    readonly App app;
    readonly GuiBatch batch = new();
    readonly GuiMemory memory = new();
    readonly GuiLayout layout;
    readonly GuiPointer pointer;
    readonly FieldFocus focus;
    bool drawing;
    int frame = -1;

    internal Gui(App app)
    {
        this.app = app;
        layout = new GuiLayout(memory);
        pointer = new GuiPointer(app);
        focus = new FieldFocus(app);
    }

    public GuiStyles Styles { get; } = new();

    /// <summary>Depth of subsequent drawing; lower is on top. Reset to 0 for each component.</summary>
    public int Depth
    {
        get => batch.Depth;
        set => batch.Depth = value;
    }

    /// <summary>Multiplies the colours of subsequent drawing. Reset to white for each component.</summary>
    public Color Tint
    {
        get => batch.Tint;
        set => batch.Tint = value;
    }

    /// <summary>Whether a control drawn in the last frame would capture a touch at this position.</summary>
    /// <param name="position">In screen pixels from the lower left corner, like touch positions.</param>
    public bool HitTest(Vector2 position) => pointer.Find(position) != 0;

    /// <summary>Rotates subsequent drawing clockwise until the returned scope is disposed.</summary>
    public GuiScope Rotated(float degrees, Vector2 pivot)
    {
        var scope = new GuiScope(this);
        batch.Matrix = Matrix3x2.CreateRotation(float.DegreesToRadians(degrees), pivot) * batch.Matrix;
        return scope;
    }

    /// <summary>Calls OnGui on all components. A frame runs one pass of each kind; tests may run a single pass.</summary>
    public void RunPass(GuiPass pass)
    {
        drawing = pass == GuiPass.Draw;
        if (frame != app.Clock.Frame)
        {
            frame = app.Clock.Frame;
            pointer.BeginFrame();
            focus.BeginFrame();
            if (pointer.PressedControl is { } control && control != focus.Control) focus.Leave();
        }
        memory.BeginPass();
        app.World.Run(Hook.Gui);
        if (!drawing) return;
        pointer.EndDrawing();
        focus.EndDrawing();
        memory.ReleaseUnused();
        batch.DrawTo(app.RenderPipeline.Overlay, app.Screen.Height);
        app.RenderPipeline.FinishOverlay();
    }

    /// <summary>Called once per frame, after the cameras have rendered.</summary>
    internal void RunPasses()
    {
        RunPass(GuiPass.Layout);
        RunPass(GuiPass.Draw);
    }

    internal void Call(Component component)
    {
        layout.Start(component.Serial);
        batch.Depth = 0;
        batch.Tint = Color.White;
        batch.Matrix = Matrix3x2.Identity;
        batch.Clip = null;
        component.OnGui();
    }

    /// <summary>Clips subsequent drawing to the area until the returned scope is disposed.</summary>
    internal GuiScope Clipped(Rect area)
    {
        var scope = new GuiScope(this);
        batch.Clip = area;
        return scope;
    }

    internal (int Groups, Matrix3x2 Turn, Rect? Clip) State
    {
        get => (layout.Depth, batch.Matrix, batch.Clip);
        set
        {
            layout.CloseTo(value.Groups);
            batch.Matrix = value.Turn;
            batch.Clip = value.Clip;
        }
    }
}

/// <summary>Ends a row, column, area, rotation or clip when disposed.</summary>
public readonly ref struct GuiScope
{
    readonly Gui gui;
    readonly (int, Matrix3x2, Rect?) savedState;

    internal GuiScope(Gui gui)
    {
        this.gui = gui;
        savedState = gui.State;
    }

    public void Dispose() => gui.State = savedState;
}
