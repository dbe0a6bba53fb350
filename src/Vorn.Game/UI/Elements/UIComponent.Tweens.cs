using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>How an element comes in, leaves, and moves in between. A hidden one waits on its way.</summary>
public partial class UIComponent
{
    /// <summary>Seconds, a year of them: the end of any move.</summary>
    const float ToTheEnd = 31_536_000;

    readonly UIElemTween tween = new();
    BaseDelegate? inOutTweenCallback;

    /// <param name="cb">Called once when it has come in, now if there is nothing to see.</param>
    /// <returns>False when it isn't the time for that.</returns>
    public bool PlayEnterTween(BaseDelegate? cb)
    {
        if (Status != ElementStatus.ResLoading) return false;
        inOutTweenCallback = cb;
        if (CanPlayTween && HasEnterTween)
        {
            var from = Data.enterRtCompData!;
            Begin(ElementStatus.TweenEnter, from.tweenTime, OnEnterTweenEndCallBack);
            SetKeys(KeysOf(from), KeysAtRest());
        }
        else
        {
            Status = ElementStatus.ResLoaded;
            AfterLoadProcess();
        }
        return true;
    }

    /// <summary>Lets it leave; then it is recycled.</summary>
    /// <inheritdoc cref="PlayEnterTween"/>
    public bool PlayExitTween(BaseDelegate? cb)
    {
        if (Status != ElementStatus.Normal || !CanPlayTween || !HasExitTween) return false;
        TriggerDeactive();
        inOutTweenCallback = cb;
        var to = Data.exitRtCompData!;
        Begin(ElementStatus.TweenExit, to.tweenTime, OnExitTweenEndCallBack);
        SetKeys(KeysAtRest(), KeysOf(to));
        return true;
    }

    /// <summary>Moves it, but not the place where it rests.</summary>
    /// <param name="callback">Gets true at the end, and is never called when the element can't move now.</param>
    public void PlayPosTween(Vector3 startPosition, Vector3 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        if (!CanPlayTween) return;
        if (Status is not (ElementStatus.Normal or ElementStatus.TweenPlaying or ElementStatus.TweenExit)) return;
        Begin(ElementStatus.TweenPlaying, totalTime, (BaseDelegate<bool>)OnPlayTweenEndCallBack + callback);
        tween.SetPosition(OnScreen(startPosition), OnScreen(endPosition));
    }

    /// <inheritdoc cref="PlayPosTween"/>
    public void PlayScaleTween(Vector3 startScale, Vector3 endScale, float totalTime, BaseDelegate<bool>? callback)
    {
        if (!CanPlayTween || Status != ElementStatus.Normal) return;
        Begin(ElementStatus.TweenPlaying, totalTime, (BaseDelegate<bool>)OnPlayTweenEndCallBack + callback);
        tween.SetLocalScale(startScale, endScale);
    }

    /// <summary>Shows where the tween is, and moves it on. It ends in the frame after its last one.</summary>
    public void UpdateTween()
    {
        if (tween.HasPosition) Place(tween.Position);
        if (tween.HasLocalScale) Transform.LocalScale = tween.LocalScale;
        if (tween.HasSizeDelta && rtComp != null) rtComp.SizeDelta = tween.SizeDelta;
        if (tween.HasRotation) Transform.Euler = tween.Rotation;
        if (tween.IsEnd) tween.CallBack?.Invoke(true);
        else tween.SpendTime(App.Clock.Delta);
    }

    public void InterruptEnterTween()
    {
        tween.SpendTime(ToTheEnd);
        UpdateTween();
        AfterLoadProcess();
    }

    void OnEnterTweenEndCallBack(bool b) => Status = ElementStatus.ResLoaded;

    void OnExitTweenEndCallBack(bool b)
    {
        // Whoever waits for it sees it once more before it goes.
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

    void Begin(ElementStatus status, float seconds, BaseDelegate<bool> ended)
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

    Vector3 OnScreen(Vector3 place)
    {
        if (!UseAnchorPosition || !HasRectTransformCompData) return place;
        var (anchorMin, anchorMax) = AnchorsOf(Data.rtCompData!);
        return ConvertToWorldPos(anchorMin, anchorMax, place);
    }

    readonly record struct Keys(Vector3 Position, Vector3 Rotation, Vector2 SizeDelta, Vector3 Scale);
}
