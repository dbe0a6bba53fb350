using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// Where an element is, how large and how turned. What is set here is where it rests; the node follows in the next frame, and
/// only while the element is shown.
/// </summary>
public partial class UIComponent
{
    // As described, in the element's own way to count places.
    Vector3 originPos;
    bool hasCachePos;

    Vector2 DescribedSize => (elementData?.rtCompData?.deltaSize ?? Vector2.Zero) * UIRoot.ScaleFactorBaseOn720;

    /// <summary>The panel's way. Elements in others are taken along by those.</summary>
    Vector3 PanelOffset => UseAnchorPosition ? Vector3.Zero : UiPanel?.PanelPosition ?? Vector3.Zero;

    /// <param name="inWorldSpace">Of a hidden element, or one on its way, it's the same either way.</param>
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

    /// <param name="x">None keeps it as it is.</param>
    /// <param name="y">None keeps it as it is.</param>
    /// <param name="adaptRelolution">The numbers are meant for a screen of 720 x 1280 pixels.</param>
    /// <param name="directly">At once instead of in the next frame.</param>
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

    /// <summary>Moves it by some pixels, hidden or not.</summary>
    [ForScripts]
    public virtual void SetDeltaPosition(float? x, float? y)
    {
        if (!hasReadElemData) return;
        cacheData.position += new Vector3(x ?? 0, y ?? 0, 0);
        hasCachePos = true;
    }

    /// <summary>Back to where it was described.</summary>
    [ForScripts]
    public void ResetPosition(bool directly)
    {
        if (HasRectTransformCompData) MoveTo(PositionOf(Data.rtCompData!), directly);
    }

    /// <summary>Brings it to where it rests.</summary>
    public virtual void UpdatePosition()
    {
        if (!hasReadElemData || !IsElemShowing) return;
        var target = cacheData.position + PanelOffset;
        Place(target);
        hasCacheTriggerPos = true;
        hasCachePos = false;
        effectRes?.SetPosition(target);
    }

    /// <summary>Hides it by moving it away, the further the deeper it hangs.</summary>
    public void SetToDisablePlace()
    {
        if (rtComp == null || !hasReadElemData) return;
        Place(cacheData.position.Add(UIManager.UI_SHOW_HIDE_DETAL * Layer));
        hasCachePos = true;
    }

    /// <summary>Hangs it into another element; it stays where it is.</summary>
    public void SetParent(UIComponent parent)
    {
        if (!hasReadElemData) return;
        var place = GetPosition(false);
        if (!UseAnchorPosition) place -= Transform.Parent?.Position ?? Vector3.Zero;
        Transform.SetParent(parent.Transform);
        UseAnchorPosition = true;
        SetPosition(place, adaptRelolution: false, directly: false);
    }

    /// <summary>A place that counts from anchors on the screen, as one of the screen.</summary>
    public Vector3 ConvertToWorldPos(Vector2 anchorMin, Vector2 anchorMax, Vector3 savePos) =>
        savePos.Add((anchorMin + anchorMax) / 2 * new Vector2(App.Screen.Width, App.Screen.Height));

    /// <summary>Keeps an anchor out of the band at the top that a camera notch takes.</summary>
    public Vector2 ClampBannerAnchor(Vector2 anchor) => anchor with { Y = Math.Min(anchor.Y, 1 - Config.offsetPercent) };

    [ForScripts]
    public Vector2 GetSize()
    {
        if (!hasReadElemData || rtComp == null) return DescribedSize;
        var (span, now) = (rtComp.AnchorMax - rtComp.AnchorMin, rtComp.Size);
        return new Vector2(
            span.X == 0 ? rtComp.SizeDelta.X : span.X * now.X,
            span.Y == 0 ? rtComp.SizeDelta.Y : span.Y * now.Y);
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

    /// <param name="inWorldSpace">False, for an element in another: around its place there, whatever its pivot and scale.</param>
    [ForScripts]
    public virtual Rect GetRect(bool inWorldSpace)
    {
        var (place, size) = (GetPosition(inWorldSpace).Xy(), GetSize());
        var pivot = new Vector2(0.5f);
        if (inWorldSpace || !UseAnchorPosition) (pivot, size) = (GetPivot(), size * GetScale(false));
        return Rect.Between(place - (pivot * size), place + ((Vector2.One - pivot) * size));
    }

    /// <param name="ignoreTemp">Without what a press or a tween does to it.</param>
    [ForScripts]
    public Vector2 GetScale(bool ignoreTemp)
    {
        if (!hasReadElemData) return elementData?.rtCompData?.scale.Xy() ?? Vector2.Zero;
        return (ignoreTemp ? cacheData.localScale : Transform.LocalScale).Xy();
    }

    /// <param name="isTemp">Until the next <see cref="UpdateScale"/>.</param>
    [ForScripts]
    public void SetScale(Vector3 scale, bool isTemp)
    {
        if (!isTemp) cacheData.localScale = scale;
        Transform.LocalScale = scale;
    }

    public void UpdateScale() => Transform.LocalScale = cacheData.localScale.Mul(UiPanel?.PanelScale ?? Vector3.One);

    /// <summary>Degrees, in the world.</summary>
    public Vector3 GetRotation() => IsElemShowing ? Transform.Euler : cacheData.rotation;

    /// <summary>None keeps an angle as it is.</summary>
    public void SetRotation(float? x, float? y, float? z)
    {
        var now = Transform.Euler;
        Transform.Euler = new Vector3(x ?? now.X, y ?? now.Y, z ?? now.Z);
    }

    /// <inheritdoc cref="SetRotation"/>
    [ForScripts]
    public void SetEulerAngles(float? x, float? y, float? z)
    {
        if (hasReadElemData) SetRotation(x, y, z);
    }

    /// <summary>Within what it hangs in.</summary>
    [ForScripts]
    public virtual void SetAngle(Vector3 angle) => Transform.LocalEuler = angle;

    /// <summary>Turns it on the screen.</summary>
    [ForScripts]
    public virtual void SetAngle(float angle) => Transform.LocalEuler = Transform.LocalEuler with { Z = angle };

    void MoveTo(Vector3 rest, bool directly)
    {
        if (!hasReadElemData || !IsElemShowing) return;
        cacheData.position = rest;
        hasCachePos = true;
        if (directly) UpdatePosition();
    }

    void Place(Vector3 place)
    {
        if (UseAnchorPosition && rtComp != null) rtComp.Position = place.Xy();
        else Transform.Position = place;
    }

    (Vector2 Min, Vector2 Max) AnchorsOf(RectTransformCompData data) =>
        Config.hasBanner && data.anchorMin.Y == data.anchorMax.Y
            ? (ClampBannerAnchor(data.anchorMin), ClampBannerAnchor(data.anchorMax))
            : (data.anchorMin, data.anchorMax);

    Vector3 PositionOf(RectTransformCompData data)
    {
        var place = data.position * UIRoot.ScaleFactorBaseOn720;
        var (anchorMin, anchorMax) = AnchorsOf(data);
        return UseAnchorPosition ? place : ConvertToWorldPos(anchorMin, anchorMax, place);
    }
}
