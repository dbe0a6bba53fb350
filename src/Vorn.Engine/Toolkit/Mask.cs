namespace Vorn.Engine;

/// <summary>
/// Shows what lies below its object only where the graphic on its object is drawn. Without such a graphic it does nothing.
/// </summary>
public sealed class Mask : Component
{
    bool showsGraphic = true;

    /// <summary>False leaves the graphic itself unseen.</summary>
    [Saved]
    public bool ShowsGraphic
    {
        get => showsGraphic;
        set
        {
            showsGraphic = value;
            if (Object != null) Canvases.Rearrange(Transform);
        }
    }

    protected internal override void OnEnabled() => Canvases.Rearrange(Transform);

    protected internal override void OnDisabled() => Canvases.Rearrange(Transform);
}
