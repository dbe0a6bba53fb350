namespace Vorn.Engine;

/// <summary>
/// Draws its descendant graphics through a camera. Disabling it hides them without deactivating their objects. A root canvas
/// fills the screen at one unit per pixel. A nested canvas is batched with its parent canvas unless it overrides the
/// sorting.
/// </summary>
public sealed class Canvas : Component, ICanvasLayer
{
    readonly CanvasBatcher batcher;
    Canvas? parentCanvas;
    float planeDistance;
    bool overridesSorting;

    public Canvas() => batcher = new CanvasBatcher(this);

    [Saved] public int SortingOrder { get; set; }

    /// <summary>If null, the canvas is drawn on top of all cameras. A nested canvas uses the root canvas's camera.</summary>
    [Saved] public Camera? Camera { get; set; }

    /// <summary>Distance from the camera. It does not affect the canvas's apparent size.</summary>
    [Saved]
    public float PlaneDistance
    {
        get => planeDistance;
        set
        {
            planeDistance = value;
            if (Object != null) UpdateHierarchy();
        }
    }

    [Saved]
    public bool OverridesSorting
    {
        get => overridesSorting;
        set
        {
            if (overridesSorting == value) return;
            overridesSorting = value;
            if (Object != null) Canvases.MarkOrderDirty(Transform.Parent);
            batcher.MarkOrderDirty();
        }
    }

    /// <summary>The batcher that draws this canvas's graphics: its own or an ancestor's.</summary>
    internal CanvasBatcher Batcher => HasOwnBatcher ? batcher : parentCanvas!.Batcher;

    internal bool HasOwnBatcher => parentCanvas == null || overridesSorting;

    /// <summary>This canvas and all its ancestor canvases are enabled.</summary>
    internal bool Shown => Running && (parentCanvas?.Shown ?? true);

    Canvas Root => parentCanvas?.Root ?? this;

    bool ICanvasLayer.IsDrawnBy(Camera? camera) =>
        HasOwnBatcher && Shown && (Root.Camera.Exists() ? Root.Camera : null) == camera;

    void ICanvasLayer.Draw(IPainter painter) => batcher.Draw(painter);

    protected internal override void OnAttached()
    {
        Transform.MakeRect().Canvas = this;
        Canvases.UpdateHierarchy(Transform);
    }

    protected internal override void OnCreated() => App.Canvases.Add(this);

    protected internal override void OnEnabled() => NotifyDescendants();

    protected internal override void OnDisabled()
    {
        // Still running means that the canvas is being destroyed; OnDestroyed notifies in that case.
        if (!Running) NotifyDescendants();
    }

    protected internal override void OnDestroyed()
    {
        App.Canvases.Remove(this);
        var rect = Transform.Rect!;
        rect.Canvas = null;
        rect.SetOverride(null);
        Canvases.UpdateHierarchy(Transform);
        NotifyDescendants();
    }

    /// <summary>Finds the parent canvas again and refits the rect after a hierarchy change.</summary>
    internal void UpdateHierarchy()
    {
        parentCanvas = Canvases.At(Transform.Parent);
        batcher.MarkOrderDirty();
        var fillsScreen = parentCanvas == null;
        Transform.Rect!.SetOverride(fillsScreen ? new Rect(0, 0, App.Screen.Width, App.Screen.Height) : null);
        if (fillsScreen) Transform.LocalPosition = Transform.LocalPosition with { Z = planeDistance };
    }

    void NotifyDescendants()
    {
        Canvases.MarkOrderDirty(Transform);
        if (Object.ActiveInHierarchy) Transform.ForEachChild(Canvases.NotifyCanvasChanged);
    }
}
