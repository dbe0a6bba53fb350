using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// Position, size and rotation of an element. The position setters change the rest position; the transform follows in the next
/// frame, and only while the element is shown.
/// </summary>
public partial class UIComponent
{
    // Position from the description: anchored or in screen space, depending on UseAnchorPosition.
    Vector3 originPos;
    bool hasCachePos;

    Vector2 DescribedSize => (elementData?.rtCompData?.deltaSize ?? Vector2.Zero) * UIRoot.ScaleFactorBaseOn720;

    /// <summary>Zero for nested elements, which already move with their parent.</summary>
    Vector3 PanelOffset => UseAnchorPosition ? Vector3.Zero : UiPanel?.PanelPosition ?? Vector3.Zero;

    /// <param name="inWorldSpace">Ignored while the element is hidden or has a pending position change.</param>
    [ForScripts]
    public Vector3 GetPosition(bool inWorldSpace)
    {
        if (!IsElemShowing) return GetPositoinFromRtCompData();
        if (hasCachePos) return cacheData.position + PanelOffset;
        if (rtComp == null) return Vector3.Zero;
        return inWorldSpace || !UseAnchorPosition ? Transform.Position : new Vector3(rtComp.Position, 0);
    }

    [ForScripts]
    public Vector3 Get2DPos() => GetPosition(false);

    public Vector3 GetPositoinFromRtCompData() => hasReadElemData ? originPos : Vector3.Zero; // sic

    /// <param name="x">Null keeps the current value.</param>
    /// <param name="y">Null keeps the current value.</param>
    /// <param name="adaptRelolution">The coordinates are in 720 x 1280 reference pixels.</param>
    /// <param name="directly">Applies the position immediately instead of in the next frame.</param>
    [ForScripts]
    public void SetPosition(float? x, float? y, bool adaptRelolution, bool directly) // sic
    {
        var scale = adaptRelolution ? UIRoot.ScaleFactorBaseOn720 : 1;
        var rest = cacheData.position;
        MoveTo(new Vector3((x * scale) ?? rest.X, (y * scale) ?? rest.Y, rest.Z), directly);
    }

    /// <inheritdoc cref="SetPosition(float?, float?, bool, bool)"/>
    [ForScripts]
    public void SetPosition(Vector3 pos, bool adaptRelolution, bool directly) =>
        MoveTo(pos * (adaptRelolution ? UIRoot.ScaleFactorBaseOn720 : 1), directly);

    /// <summary>Offsets the rest position, in pixels. Also works while the element is hidden.</summary>
    [ForScripts]
    public virtual void SetDeltaPosition(float? x, float? y)
    {
        if (!hasReadElemData) return;
        cacheData.position += new Vector3(x ?? 0, y ?? 0, 0);
        hasCachePos = true;
    }

    /// <summary>Restores the position from the description.</summary>
    [ForScripts]
    public void ResetPosition(bool directly)
    {
        if (HasRectTransformCompData) MoveTo(PositionOf(Data.rtCompData!), directly);
    }

    /// <summary>Moves the transform to the rest position.</summary>
    public virtual void UpdatePosition()
    {
        if (!hasReadElemData || !IsElemShowing) return;
        var target = cacheData.position + PanelOffset;
        ApplyPosition(target);
        hasCacheTriggerPos = true;
        hasCachePos = false;
        effectRes?.SetPosition(target);
    }

    /// <summary>Hides the element by moving it off screen, by an offset proportional to its nesting depth.</summary>
    public void SetToDisablePlace()
    {
        if (rtComp == null || !hasReadElemData) return;
        ApplyPosition(cacheData.position.Add(UIManager.UI_SHOW_HIDE_DETAL * Layer));
        hasCachePos = true;
    }

    /// <summary>Reparents the element without moving it on screen.</summary>
    public void SetParent(UIComponent parent)
    {
        if (!hasReadElemData) return;
        var position = GetPosition(false);
        if (!UseAnchorPosition) position -= Transform.Parent?.Position ?? Vector3.Zero;
        Transform.SetParent(parent.Transform);
        UseAnchorPosition = true;
        SetPosition(position, adaptRelolution: false, directly: false);
    }

    /// <summary>Converts a position relative to screen anchors to screen space.</summary>
    public Vector3 ConvertToWorldPos(Vector2 anchorMin, Vector2 anchorMax, Vector3 savePos) =>
        savePos.Add((anchorMin + anchorMax) / 2 * new Vector2(App.Screen.Width, App.Screen.Height));

    /// <summary>Clamps an anchor below the display notch at the top of the screen.</summary>
    public Vector2 ClampBannerAnchor(Vector2 anchor) => anchor with { Y = Math.Min(anchor.Y, 1 - Config.offsetPercent) };

    [ForScripts]
    public Vector2 GetSize()
    {
        if (!hasReadElemData || rtComp == null) return DescribedSize;
        var (span, current) = (rtComp.AnchorMax - rtComp.AnchorMin, rtComp.Size);
        return new Vector2(
            span.X == 0 ? rtComp.SizeDelta.X : span.X * current.X,
            span.Y == 0 ? rtComp.SizeDelta.Y : span.Y * current.Y);
    }

    /// <param name="size">In pixels.</param>
    [ForScripts]
    public void SetSize(Vector2 size)
    {
        if (!hasReadElemData || rtComp == null) return;
        rtComp.SizeDelta = cacheData.sizeDelta = size;
        ResizeTrigger();
    }

    [ForScripts]
    public void ResetSize()
    {
        if (HasRectTransformCompData) SetSize(DescribedSize);
    }

    [ForScripts]
    public Vector2 GetPivot() => hasReadElemData ? elementData?.rtCompData?.pivot ?? Vector2.Zero : Vector2.Zero;

    /// <param name="inWorldSpace">
    /// If false, a nested element's rectangle is centred on its anchored position, ignoring pivot and scale.
    /// </param>
    [ForScripts]
    public virtual Rect GetRect(bool inWorldSpace)
    {
        var (position, size) = (GetPosition(inWorldSpace).Xy(), GetSize());
        var pivot = new Vector2(0.5f);
        if (inWorldSpace || !UseAnchorPosition) (pivot, size) = (GetPivot(), size * GetScale(false));
        return Rect.Between(position - (pivot * size), position + ((Vector2.One - pivot) * size));
    }

    /// <param name="ignoreTemp">Ignores temporary scaling by press feedback or tweens.</param>
    [ForScripts]
    public Vector2 GetScale(bool ignoreTemp)
    {
        if (!hasReadElemData) return elementData?.rtCompData?.scale.Xy() ?? Vector2.Zero;
        return (ignoreTemp ? cacheData.localScale : Transform.LocalScale).Xy();
    }

    /// <param name="isTemp">If true, the scale lasts only until the next <see cref="UpdateScale"/>.</param>
    [ForScripts]
    public void SetScale(Vector3 scale, bool isTemp)
    {
        if (!isTemp) cacheData.localScale = scale;
        Transform.LocalScale = scale;
    }

    public void UpdateScale() => Transform.LocalScale = cacheData.localScale.Mul(UiPanel?.PanelScale ?? Vector3.One);

    /// <summary>World-space Euler angles in degrees.</summary>
    public Vector3 GetRotation() => IsElemShowing ? Transform.Euler : cacheData.rotation;

    /// <summary>A null angle keeps its current value.</summary>
    public void SetRotation(float? x, float? y, float? z)
    {
        var current = Transform.Euler;
        Transform.Euler = new Vector3(x ?? current.X, y ?? current.Y, z ?? current.Z);
    }

    /// <inheritdoc cref="SetRotation"/>
    [ForScripts]
    public void SetEulerAngles(float? x, float? y, float? z)
    {
        if (hasReadElemData) SetRotation(x, y, z);
    }

    /// <summary>Sets the local Euler angles.</summary>
    [ForScripts]
    public virtual void SetAngle(Vector3 angle) => Transform.LocalEuler = angle;

    /// <summary>Sets the local rotation around Z, in degrees.</summary>
    [ForScripts]
    public virtual void SetAngle(float angle) => Transform.LocalEuler = Transform.LocalEuler with { Z = angle };

    void MoveTo(Vector3 rest, bool directly)
    {
        if (!hasReadElemData || !IsElemShowing) return;
        cacheData.position = rest;
        hasCachePos = true;
        if (directly) UpdatePosition();
    }

    void ApplyPosition(Vector3 position)
    {
        if (UseAnchorPosition && rtComp != null) rtComp.Position = position.Xy();
        else Transform.Position = position;
    }

    (Vector2 Min, Vector2 Max) AnchorsOf(RectTransformCompData data) =>
        Config.hasBanner && data.anchorMin.Y == data.anchorMax.Y
            ? (ClampBannerAnchor(data.anchorMin), ClampBannerAnchor(data.anchorMax))
            : (data.anchorMin, data.anchorMax);

    Vector3 PositionOf(RectTransformCompData data)
    {
        var position = data.position * UIRoot.ScaleFactorBaseOn720;
        var (anchorMin, anchorMax) = AnchorsOf(data);
        return UseAnchorPosition ? position : ConvertToWorldPos(anchorMin, anchorMax, position);
    }
}
