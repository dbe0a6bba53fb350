namespace Vorn.Engine;

/// <summary>
/// Shows the graphics below it through a camera; switched off, it hides them without touching their objects. One with no
/// canvas above it fills the screen, one unit a pixel. Another belongs to the picture of the canvas above it unless it
/// overrides the sorting.
/// </summary>
public sealed class Canvas : Component, ICanvasLayer
{
    readonly CanvasPicture picture;
    Canvas? above;
    float planeDistance;
    bool overridesSorting;

    public Canvas() => picture = new CanvasPicture(this);

    [Saved] public int SortingOrder { get; set; }

    /// <summary>Without one it lies on the pictures of all cameras. Below another canvas, that one's camera counts.</summary>
    [Saved] public Camera? Camera { get; set; }

    /// <summary>How far from the camera it stands. It looks the same at any distance.</summary>
    [Saved]
    public float PlaneDistance
    {
        get => planeDistance;
        set
        {
            planeDistance = value;
            if (Object != null) Settle();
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
            if (Object != null) Canvases.Rearrange(Transform.Parent);
            picture.Rearrange();
        }
    }

    /// <summary>The one in which the graphics below it are drawn.</summary>
    internal CanvasPicture Picture => HasOwnPicture ? picture : above!.Picture;

    internal bool HasOwnPicture => above == null || overridesSorting;

    /// <summary>Neither it nor one above it is switched off.</summary>
    internal bool Shown => Running && (above?.Shown ?? true);

    Canvas Top => above?.Top ?? this;

    bool ICanvasLayer.ShowsThrough(Camera? camera) =>
        HasOwnPicture && Shown && (Top.Camera.Exists() ? Top.Camera : null) == camera;

    void ICanvasLayer.Draw(IPainter painter) => picture.Draw(painter);

    protected internal override void OnAttached()
    {
        Transform.MakeRect().Canvas = this;
        Canvases.Settle(Transform);
    }

    protected internal override void OnCreated() => App.Canvases.Add(this);

    protected internal override void OnEnabled() => TellBelow();

    protected internal override void OnDisabled()
    {
        // One that still runs is being destroyed; that is told when it is gone.
        if (!Running) TellBelow();
    }

    protected internal override void OnDestroyed()
    {
        App.Canvases.Remove(this);
        var rect = Transform.Rect!;
        rect.Canvas = null;
        rect.Force(null);
        Canvases.Settle(Transform);
        TellBelow();
    }

    /// <summary>Finds its place anew after something above it has changed.</summary>
    internal void Settle()
    {
        above = Canvases.At(Transform.Parent);
        picture.Rearrange();
        var fillsScreen = above == null;
        Transform.Rect!.Force(fillsScreen ? new Rect(0, 0, App.Screen.Width, App.Screen.Height) : null);
        if (fillsScreen) Transform.LocalPosition = Transform.LocalPosition with { Z = planeDistance };
    }

    void TellBelow()
    {
        Canvases.Rearrange(Transform);
        if (Object.ActiveInHierarchy) Transform.ForEachChild(Canvases.Tell);
    }
}
