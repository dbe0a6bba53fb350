using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Enter, exit, position and scale tweens. A tween pauses while the element is hidden.</summary>
public partial class UIComponent
{
    /// <summary>One year in seconds: long enough to finish any tween.</summary>
    const float SkipToEndSeconds = 31_536_000;

    readonly UIElemTween tween = new();
    BaseDelegate? inOutTweenCallback;

    /// <param name="cb">Called once when the tween ends; immediately if there is no enter tween to play.</param>
    /// <returns>False if the element's state does not allow the tween.</returns>
    public bool PlayEnterTween(BaseDelegate? cb)
    {
        if (Status != ElementStatus.ResLoading) return false;
        inOutTweenCallback = cb;
        if (CanPlayTween && HasEnterTween)
        {
            var from = Data.enterRtCompData!;
            BeginTween(ElementStatus.TweenEnter, from.tweenTime, OnEnterTweenEndCallBack);
            SetKeys(KeysOf(from), KeysAtRest());
        }
        else
        {
            Status = ElementStatus.ResLoaded;
            AfterLoadProcess();
        }
        return true;
    }

    /// <summary>Plays the exit tween, then calls the callback or, without one, recycles the element.</summary>
    /// <inheritdoc cref="PlayEnterTween"/>
    public bool PlayExitTween(BaseDelegate? cb)
    {
        if (Status != ElementStatus.Normal || !CanPlayTween || !HasExitTween) return false;
        TriggerDeactive();
        inOutTweenCallback = cb;
        var to = Data.exitRtCompData!;
        BeginTween(ElementStatus.TweenExit, to.tweenTime, OnExitTweenEndCallBack);
        SetKeys(KeysAtRest(), KeysOf(to));
        return true;
    }

    /// <summary>Animates the position without changing the rest position.</summary>
    /// <param name="callback">Called with true at the end. Never called if the tween cannot start.</param>
    public void PlayPosTween(Vector3 startPosition, Vector3 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        if (!CanPlayTween) return;
        if (Status is not (ElementStatus.Normal or ElementStatus.TweenPlaying or ElementStatus.TweenExit)) return;
        BeginTween(ElementStatus.TweenPlaying, totalTime, (BaseDelegate<bool>)OnPlayTweenEndCallBack + callback);
        tween.SetPosition(ToScreenSpace(startPosition), ToScreenSpace(endPosition));
    }

    /// <inheritdoc cref="PlayPosTween"/>
    public void PlayScaleTween(Vector3 startScale, Vector3 endScale, float totalTime, BaseDelegate<bool>? callback)
    {
        if (!CanPlayTween || Status != ElementStatus.Normal) return;
        BeginTween(ElementStatus.TweenPlaying, totalTime, (BaseDelegate<bool>)OnPlayTweenEndCallBack + callback);
        tween.SetLocalScale(startScale, endScale);
    }

    /// <summary>Applies the tween's current values and advances it. The callback runs one frame after time runs out.</summary>
    public void UpdateTween()
    {
        if (tween.HasPosition) ApplyPosition(tween.Position);
        if (tween.HasLocalScale) Transform.LocalScale = tween.LocalScale;
        if (tween.HasSizeDelta && rtComp != null) rtComp.SizeDelta = tween.SizeDelta;
        if (tween.HasRotation) Transform.Euler = tween.Rotation;
        if (tween.IsEnd) tween.CallBack?.Invoke(true);
        else tween.SpendTime(App.Clock.Delta);
    }

    public void InterruptEnterTween()
    {
        tween.SpendTime(SkipToEndSeconds);
        UpdateTween();
        AfterLoadProcess();
    }

    void OnEnterTweenEndCallBack(bool b) => Status = ElementStatus.ResLoaded;

    void OnExitTweenEndCallBack(bool b)
    {
        // With a callback, recycling is left to the caller, which may still need the element.
        if (TakeInOutCallback() is { } ended) ended();
        else Recycle();
    }

    void OnPlayTweenEndCallBack(bool b) => Status = ElementStatus.Normal;

    BaseDelegate? TakeInOutCallback()
    {
        var callback = inOutTweenCallback;
        inOutTweenCallback = null;
        return callback;
    }

    void BeginTween(ElementStatus status, float seconds, BaseDelegate<bool> ended)
    {
        tween.Clear();
        tween.SetTween(seconds);
        (tween.CallBack, Status) = (ended, status);
    }

    void SetKeys(in Keys from, in Keys to)
    {
        tween.SetPosition(from.Position, to.Position);
        tween.SetRotation(from.Rotation, to.Rotation);
        tween.SetSizeDelta(from.SizeDelta, to.SizeDelta);
        tween.SetLocalScale(from.Scale, to.Scale);
    }

    Keys KeysAtRest() => new(cacheData.position, cacheData.rotation, cacheData.sizeDelta, cacheData.localScale);

    Keys KeysOf(RectTransformCompData data) =>
        new(PositionOf(data), data.rotation, data.deltaSize * UIRoot.ScaleFactorBaseOn720, data.scale);

    Vector3 ToScreenSpace(Vector3 position)
    {
        if (!UseAnchorPosition || !HasRectTransformCompData) return position;
        var (anchorMin, anchorMax) = AnchorsOf(Data.rtCompData!);
        return ConvertToWorldPos(anchorMin, anchorMax, position);
    }

    readonly record struct Keys(Vector3 Position, Vector3 Rotation, Vector2 SizeDelta, Vector3 Scale);
}
