using System.Numerics;

namespace Vorn.Engine;

public enum GuiPass
{
    /// <summary>Measures the layout that the next pass draws.</summary>
    Layout,

    /// <summary>Makes the picture and answers to fingers and keys.</summary>
    Draw,
}

/// <summary>
/// The immediate GUI. Components draw it anew in each pass from <see cref="Component.OnGui"/>, in pixels from the upper left
/// corner of the screen, y downwards. A control is known again by its place among those of its kind, so it needs no name, and
/// passes may differ from each other.
/// </summary>
public sealed partial class Gui
{
    readonly App app;
    readonly GuiBatch batch = new();
    readonly GuiMemory memory = new();
    readonly GuiLayout layout;
    readonly GuiFinger finger;
    readonly FieldFocus focus;
    bool drawing;
    int frame = -1;

    internal Gui(App app)
    {
        this.app = app;
        layout = new GuiLayout(memory);
        finger = new GuiFinger(app);
        focus = new FieldFocus(app);
    }

    public GuiStyles Styles { get; } = new();

    /// <summary>What is drawn from now on lies above all of greater depth. Back to 0 with each component.</summary>
    public int Depth
    {
        get => batch.Depth;
        set => batch.Depth = value;
    }

    /// <summary>Multiplies the colours of what is drawn from now on. Back to white with each component.</summary>
    public Color Tint
    {
        get => batch.Tint;
        set => batch.Tint = value;
    }

    /// <summary>Whether a control takes the fingers that come down here, as the last picture showed it.</summary>
    /// <param name="place">In pixels of the screen from its lower left corner, as a touch has it.</param>
    public bool Takes(Vector2 place) => finger.Find(place) != 0;

    /// <summary>Turns what is drawn until the result is disposed, clockwise.</summary>
    public GuiScope Turned(float degrees, Vector2 pivot)
    {
        var scope = new GuiScope(this);
        batch.Turn = Matrix3x2.CreateRotation(float.DegreesToRadians(degrees), pivot) * batch.Turn;
        return scope;
    }

    /// <summary>Calls all components once. A frame has one pass of each kind; a test may run one alone.</summary>
    public void RunPass(GuiPass pass)
    {
        drawing = pass == GuiPass.Draw;
        if (frame != app.Clock.Frame)
        {
            frame = app.Clock.Frame;
            finger.BeginFrame();
            focus.BeginFrame();
            if (finger.Landed is { } control && control != focus.Control) focus.Leave();
        }
        memory.BeginPass();
        app.World.Run(Hook.Gui);
        if (!drawing) return;
        finger.EndDrawing();
        focus.EndDrawing();
        memory.Forget();
        batch.DrawTo(app.Renderer.Overlay, app.Screen.Height);
        app.Renderer.FinishOverlay();
    }

    /// <summary>Step 9 of a frame.</summary>
    internal void RunPasses()
    {
        RunPass(GuiPass.Layout);
        RunPass(GuiPass.Draw);
    }

    internal void Call(Component component)
    {
        layout.Start(component.Serial);
        (batch.Depth, batch.Tint, batch.Turn, batch.Clip) = (0, Color.White, Matrix3x2.Identity, null);
        component.OnGui();
    }

    /// <summary>Draws only what lies in the area.</summary>
    internal GuiScope Clipped(Rect area)
    {
        var scope = new GuiScope(this);
        batch.Clip = area;
        return scope;
    }

    internal (int Groups, Matrix3x2 Turn, Rect? Clip) State
    {
        get => (layout.Depth, batch.Turn, batch.Clip);
        set
        {
            layout.CloseTo(value.Groups);
            (batch.Turn, batch.Clip) = (value.Turn, value.Clip);
        }
    }
}

/// <summary>Ends a row, a column, an area or a turn when it is disposed.</summary>
public readonly ref struct GuiScope
{
    readonly Gui gui;
    readonly (int, Matrix3x2, Rect?) before;

    internal GuiScope(Gui gui) => (this.gui, before) = (gui, gui.State);

    public void Dispose() => gui.State = before;
}
