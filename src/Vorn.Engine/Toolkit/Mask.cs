using System.Numerics;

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

    /// <summary>
    /// Whether a mask above the node clips it at this screen position. Every mask counts as a rectangle, which may be rotated.
    /// </summary>
    public static bool Clips(Transform node, Vector2 point)
    {
        for (var above = node.Parent; above != null; above = above.Parent)
        {
            if (above.Rect is not { } rect || above.Object.Get<Mask>() is not { Running: true }) continue;
            if (above.Object.Get<Graphic>() is not { Running: true }) continue;
            if (!rect.Area.Contains(above.ToLocalPoint(new Vector3(point, 0)).Xy())) return true;
        }
        return false;
    }

    protected internal override void OnEnabled() => Canvases.MarkOrderDirty(Transform);

    protected internal override void OnDisabled() => Canvases.MarkOrderDirty(Transform);
}
