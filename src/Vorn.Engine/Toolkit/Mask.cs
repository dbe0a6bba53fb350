namespace Vorn.Engine;

/// <summary>
/// Clips descendant graphics to the shape of the graphic on the same object. Does nothing without such a graphic.
/// </summary>
public sealed class Mask : Component
{
    bool showsGraphic = true;

    /// <summary>If false, the mask's own graphic is invisible.</summary>
    [Saved]
    public bool ShowsGraphic
    {
        get => showsGraphic;
        set
        {
            showsGraphic = value;
            if (Object != null) Canvases.MarkOrderDirty(Transform);
        }
    }

    protected internal override void OnEnabled() => Canvases.MarkOrderDirty(Transform);

    protected internal override void OnDisabled() => Canvases.MarkOrderDirty(Transform);
}
