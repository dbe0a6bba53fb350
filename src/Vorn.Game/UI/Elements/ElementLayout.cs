using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The transform values that an enter or exit tween animates.</summary>
readonly record struct ElementPose(Vector3 Position, Vector3 Rotation, Vector2 SizeDelta, Vector3 Scale);

/// <summary>
/// An element's rest pose, and the writes to its transform. The transform leaves the rest pose while the element is hidden,
/// tweened or pressed, and returns to it afterwards.
/// </summary>
/// <param name="owner">Supplies the transform, which does not exist yet when a component is constructed.</param>
sealed class ElementLayout(Component owner)
{
    readonly UIElemCacheData cacheData = new();

    /// <summary>Null until the element has read a rect from its description.</summary>
    public RectNode? Node { get; private set; }

    /// <summary>True if positions are relative to the anchors in the parent; false if they are in screen space.</summary>
    public bool IsAnchored { get; set; }

    /// <summary>True while the transform is not at the rest position.</summary>
    public bool hasCachePos { get; private set; }

    /// <summary>The position from the description.</summary>
    public Vector3 Origin { get; private set; }

    /// <summary>Excludes the panel's position and scale.</summary>
    public ElementPose Rest => new(cacheData.position, cacheData.rotation, cacheData.sizeDelta, cacheData.localScale);

    /// <summary>The centre of the rect, in screen space; null without a rect.</summary>
    public Vector2? Center => Node == null ? null : Transform.Position.Xy() + ((new Vector2(0.5f) - Node.Pivot) * Node.Size);

    /// <summary>In pixels; null without a rect.</summary>
    public Vector2? Size
    {
        get
        {
            if (Node == null) return null;
            var (span, stretched) = (Node.AnchorMax - Node.AnchorMin, Node.Size);
            return new Vector2(
                span.X == 0 ? Node.SizeDelta.X : span.X * stretched.X,
                span.Y == 0 ? Node.SizeDelta.Y : span.Y * stretched.Y);
        }
    }

    Transform Transform => owner.Transform;

    /// <summary>Converts a position that is relative to anchors on the screen to screen space.</summary>
    public static Vector3 FromScreenAnchors(Vector2 anchorMin, Vector2 anchorMax, Vector3 position) =>
        position.Add((anchorMin + anchorMax) / 2 * new Vector2(App.Current.Screen.Width, App.Current.Screen.Height));

    /// <summary>Clamps an anchor below the display notch at the top of the screen.</summary>
    public static Vector2 BelowNotch(Vector2 anchor) => anchor with { Y = Math.Min(anchor.Y, 1 - Config.offsetPercent) };

    /// <summary>Converts a position that is relative to the description's anchors to screen space.</summary>
    public static Vector3 ToScreenSpace(RectTransformCompData data, Vector3 position)
    {
        var (anchorMin, anchorMax) = AnchorsOf(data);
        return FromScreenAnchors(anchorMin, anchorMax, position);
    }

    /// <summary>Gets or adds the rect of the element's object.</summary>
    public void Attach() => Node = Transform.MakeRect();

    public void Detach()
    {
        Node = null;
        hasCachePos = false;
    }

    /// <summary>Converts a described rect from reference pixels to screen pixels, in the element's position space.</summary>
    public ElementPose PoseOf(RectTransformCompData data)
    {
        var scale = UIRoot.ScaleFactorBaseOn720;
        var position = IsAnchored ? data.position * scale : ToScreenSpace(data, data.position * scale);
        return new ElementPose(position, data.rotation, data.deltaSize * scale, data.scale);
    }

    /// <summary>Takes the rest pose from the description. The element stays off screen until its enter tween starts.</summary>
    public void Read(RectTransformCompData data)
    {
        var pose = PoseOf(data);
        var (anchorMin, anchorMax) = AnchorsOf(data);
        Node!.AnchorMin = anchorMin;
        Node.AnchorMax = anchorMax;
        Node.Pivot = data.pivot;
        Transform.Euler = cacheData.rotation = pose.Rotation;
        SetScale(pose.Scale, isTemp: false);
        SetSize(pose.SizeDelta);
        SetRestPosition(Origin = pose.Position);
        Transform.Position = Origin.Add(UIManager.UI_SHOW_HIDE_DETAL);
    }

    /// <summary>Returns the position that the element has, or will have once a pending move is applied.</summary>
    public Vector3 GetPosition(bool inWorldSpace, Vector3 panelPosition)
    {
        if (hasCachePos) return RestPositionIn(panelPosition);
        if (Node == null) return Vector3.Zero;
        return inWorldSpace || !IsAnchored ? Transform.Position : new Vector3(Node.Position, 0);
    }

    /// <summary>The transform follows at the next <see cref="MoveToRest"/>.</summary>
    public void SetRestPosition(Vector3 position)
    {
        cacheData.position = position;
        hasCachePos = true;
    }

    /// <summary>Moves the transform to the rest position, and returns the position that was set.</summary>
    public Vector3 MoveToRest(Vector3 panelPosition)
    {
        var position = RestPositionIn(panelPosition);
        SetPosition(position);
        hasCachePos = false;
        return position;
    }

    /// <param name="depth">The element's nesting depth, by which the offset is multiplied.</param>
    public void MoveOffScreen(uint depth)
    {
        if (Node == null) return;
        SetPosition(cacheData.position.Add(UIManager.UI_SHOW_HIDE_DETAL * depth));
        hasCachePos = true;
    }

    /// <summary>Requires <see cref="Node"/>.</summary>
    public void SetSize(Vector2 size) => Node!.SizeDelta = cacheData.sizeDelta = size;

    /// <param name="isTemp">Leaves the rest scale unchanged.</param>
    public void SetScale(Vector3 scale, bool isTemp)
    {
        if (!isTemp) cacheData.localScale = scale;
        Transform.LocalScale = scale;
    }

    /// <summary>Writes the tween's current values to the transform, leaving the rest pose unchanged.</summary>
    public void Apply(UIElemTween tween)
    {
        if (tween.HasPosition) SetPosition(tween.Position);
        if (tween.HasLocalScale) Transform.LocalScale = tween.LocalScale;
        if (tween.HasSizeDelta) Node?.SizeDelta = tween.SizeDelta;
        if (tween.HasRotation) Transform.Euler = tween.Rotation;
    }

    static (Vector2 Min, Vector2 Max) AnchorsOf(RectTransformCompData data) =>
        Config.hasBanner && data.anchorMin.Y == data.anchorMax.Y
            ? (BelowNotch(data.anchorMin), BelowNotch(data.anchorMax))
            : (data.anchorMin, data.anchorMax);

    /// <summary>An anchored element already moves with its parent, so the panel's position is not added.</summary>
    Vector3 RestPositionIn(Vector3 panelPosition) => IsAnchored ? cacheData.position : cacheData.position + panelPosition;

    void SetPosition(Vector3 position)
    {
        if (IsAnchored && Node != null) Node.Position = position.Xy();
        else Transform.Position = position;
    }
}
