using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

// Position, size, rotation and their tweens; the state is in ElementLayout and ElementTweener. The position setters change the
// rest position. The transform follows in the next frame, and only while the element is shown.
public partial class UIComponent
{
    /// <summary>The size from the description, in screen pixels.</summary>
    internal Vector2 DescribedSize => (elementData?.rtCompData?.deltaSize ?? Vector2.Zero) * UIRoot.ScaleFactorBaseOn720;

    protected RectNode? rtComp => layout.Node;

    Vector3 PanelPosition => UiPanel?.PanelPosition ?? Vector3.Zero;

    [ForScripts]
    public Transform? GetRectTransform() => rtComp == null ? null : Transform;

    public bool GetComponentRectTransform()
    {
        if (Object.Exists()) layout.Attach();
        else CustomDebug.LogErrorFormat("{0}添加RectTransform组件失败.", ElementName);
        return rtComp != null;
    }

    public virtual bool ReadRectTransformCompData()
    {
        if (!GetComponentRectTransform()) return false;
        layout.Read(Data.rtCompData!);
        return true;
    }

    /// <param name="inWorldSpace">Ignored while the element is hidden or has a pending position change.</param>
    [ForScripts]
    public Vector3 GetPosition(bool inWorldSpace) =>
        IsElemShowing ? layout.GetPosition(inWorldSpace, PanelPosition) : GetPositoinFromRtCompData();

    [ForScripts]
    public Vector3 Get2DPos() => GetPosition(false);

    public Vector3 GetPositoinFromRtCompData() => hasReadElemData ? layout.Origin : Vector3.Zero; // sic

    /// <param name="x">Null keeps the current value.</param>
    /// <param name="y">Null keeps the current value.</param>
    /// <param name="adaptResolution">The coordinates are in 720 x 1280 reference pixels.</param>
    /// <param name="directly">Applies the position immediately instead of in the next frame.</param>
    [ForScripts]
    public void SetPosition(float? x, float? y, bool adaptResolution, bool directly)
    {
        var scale = adaptResolution ? UIRoot.ScaleFactorBaseOn720 : 1;
        var rest = layout.Rest.Position;
        MoveTo(new Vector3((x * scale) ?? rest.X, (y * scale) ?? rest.Y, rest.Z), directly);
    }

    /// <inheritdoc cref="SetPosition(float?, float?, bool, bool)"/>
    [ForScripts]
    public void SetPosition(Vector3 pos, bool adaptResolution, bool directly) =>
        MoveTo(pos * (adaptResolution ? UIRoot.ScaleFactorBaseOn720 : 1), directly);

    /// <summary>Offsets the rest position, in pixels. Also works while the element is hidden.</summary>
    [ForScripts]
    public virtual void SetDeltaPosition(float? x, float? y)
    {
        if (hasReadElemData) layout.SetRestPosition(layout.Rest.Position + new Vector3(x ?? 0, y ?? 0, 0));
    }

    /// <summary>Restores the position from the description.</summary>
    [ForScripts]
    public void ResetPosition(bool directly)
    {
        if (HasRectTransformCompData) MoveTo(layout.PoseOf(Data.rtCompData!).Position, directly);
    }

    /// <summary>Moves the transform to the rest position.</summary>
    public virtual void UpdatePosition()
    {
        if (!hasReadElemData || !IsElemShowing) return;
        var position = layout.MoveToRest(PanelPosition);
        effects.MoveStandalone(position);
    }

    /// <summary>Hides the element by moving it off screen, by an offset proportional to its nesting depth.</summary>
    public void SetToDisablePlace()
    {
        if (hasReadElemData) layout.MoveOffScreen(Layer);
    }

    /// <summary>Reparents the element without moving it on screen.</summary>
    public void SetParent(UIComponent parent)
    {
        if (!hasReadElemData) return;
        var position = GetPosition(false);
        describedParent ??= (Transform.Parent, UseAnchorPosition);
        if (!UseAnchorPosition) position -= Transform.Parent?.Position ?? Vector3.Zero;
        Transform.SetParent(parent.Transform);
        UseAnchorPosition = true;
        MoveTo(position, directly: false);
    }

    /// <inheritdoc cref="ElementLayout.FromScreenAnchors"/>
    public Vector3 ConvertToWorldPos(Vector2 anchorMin, Vector2 anchorMax, Vector3 savePos) =>
        ElementLayout.FromScreenAnchors(anchorMin, anchorMax, savePos);

    /// <inheritdoc cref="ElementLayout.BelowNotch"/>
    public Vector2 ClampBannerAnchor(Vector2 anchor) => ElementLayout.BelowNotch(anchor);

    [ForScripts]
    public Vector2 GetSize() => hasReadElemData && layout.Size is { } size ? size : DescribedSize;

    /// <param name="size">In pixels.</param>
    [ForScripts]
    public void SetSize(Vector2 size)
    {
        if (!hasReadElemData || rtComp == null) return;
        layout.SetSize(size);
        touch.ResizeArea(GetRect(true));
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
        if (inWorldSpace || !UseAnchorPosition)
        {
            pivot = GetPivot();
            size *= GetScale(false);
        }
        return Rect.Between(position - (pivot * size), position + ((Vector2.One - pivot) * size));
    }

    /// <param name="ignoreTemp">Ignores temporary scaling by press feedback or tweens.</param>
    [ForScripts]
    public Vector2 GetScale(bool ignoreTemp)
    {
        if (!hasReadElemData) return elementData?.rtCompData?.scale.Xy() ?? Vector2.Zero;
        return (ignoreTemp ? layout.Rest.Scale : Transform.LocalScale).Xy();
    }

    /// <param name="isTemp">If true, the scale lasts only until the next <see cref="UpdateScale"/>.</param>
    [ForScripts]
    public void SetScale(Vector3 scale, bool isTemp) => layout.SetScale(scale, isTemp);

    public void UpdateScale() => layout.SetScale(layout.Rest.Scale.Mul(UiPanel?.PanelScale ?? Vector3.One), isTemp: true);

    /// <summary>World-space Euler angles in degrees.</summary>
    public Vector3 GetRotation() => IsElemShowing ? Transform.Euler : layout.Rest.Rotation;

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

    /// <summary>Animates the position without changing the rest position. Pauses while the element is hidden.</summary>
    /// <param name="callback">Called with true at the end. Never called if the tween cannot start.</param>
    public void PlayPosTween(Vector3 startPosition, Vector3 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        if (!CanPlayTween) return;
        if (Status is not (ElementStatus.Normal or ElementStatus.TweenPlaying or ElementStatus.TweenExit)) return;
        Status = ElementStatus.TweenPlaying;
        tweener.PlayPosition(ToScreenSpace(startPosition), ToScreenSpace(endPosition), totalTime, EndingWith(callback));
    }

    /// <summary>Animates the scale without changing the rest scale. Pauses while the element is hidden.</summary>
    /// <inheritdoc cref="PlayPosTween"/>
    public void PlayScaleTween(Vector3 startScale, Vector3 endScale, float totalTime, BaseDelegate<bool>? callback)
    {
        if (!CanPlayTween || Status != ElementStatus.Normal) return;
        Status = ElementStatus.TweenPlaying;
        tweener.PlayScale(startScale, endScale, totalTime, EndingWith(callback));
    }

    /// <inheritdoc cref="ElementTweener.Update"/>
    public void UpdateTween() => tweener.Update(App.Clock.Delta);

    void ReturnToParent()
    {
        if (describedParent is not var (parent, isAnchored)) return;
        Transform.SetParent(parent);
        Transform.SiblingIndex = Data.elemOrder;
        UseAnchorPosition = isAnchored;
        describedParent = null;
    }

    void MoveTo(Vector3 rest, bool directly)
    {
        if (!hasReadElemData || !IsElemShowing) return;
        layout.SetRestPosition(rest);
        if (directly) UpdatePosition();
    }

    Vector3 ToScreenSpace(Vector3 position) =>
        UseAnchorPosition && HasRectTransformCompData ? ElementLayout.ToScreenSpace(Data.rtCompData!, position) : position;

    BaseDelegate<bool> EndingWith(BaseDelegate<bool>? callback) => (BaseDelegate<bool>)OnPlayTweenEndCallBack + callback;

    void OnPlayTweenEndCallBack(bool b) => Status = ElementStatus.Normal;
}
