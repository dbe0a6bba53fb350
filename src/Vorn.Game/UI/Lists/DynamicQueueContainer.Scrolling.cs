using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Scrolling, including following the newest entry. Steps are in pixels, positive toward the newest entry.</summary>
public sealed partial class DynamicQueueContainer
{
    /// <summary>The fraction of the speed kept each frame after release.</summary>
    const double Damp = 0.8;

    /// <summary>Inertia stops below this squared speed (speed in pixels per frame).</summary>
    const double MinSpeedSquared = 0.1;

    /// <summary>The duration of an animated scroll, in seconds.</summary>
    const float TweenDuration = 1;

    readonly Drag drag = new();
    readonly UIElemTween uiAniVO = new() { IsEnd = true };
    double scrolled, releaseSpeed, tweenFrom, tweenTo;
    BaseDelegate? slidToBottomCallback;
    bool slidToBottomCallbackEnable;

    /// <summary>The scroll offset that aligns the newest entry with the viewport's end; negative in a short queue.</summary>
    double MaxScroll => layout.Length - ViewLength;

    /// <summary>Called every frame.</summary>
    public void Update()
    {
        UpdateTweenPos();
        if (releaseSpeed == 0) return;
        releaseSpeed *= Damp;
        UpdateAllPos(releaseSpeed);
        if (releaseSpeed * releaseSpeed < MinSpeedSquared) releaseSpeed = 0;
    }

    /// <summary>Called late in every frame to apply that frame's layout changes.</summary>
    public void DoWhenSizeChange()
    {
        UpdateRect();
        if (!isSizeChanged) return;
        scrolled = ClampToEnd(scrolled);
        UpdateShowAndHide();
        isSizeChanged = false;
    }

    /// <param name="pos">The pointer position.</param>
    public void StartMoveContent(Vector2 pos)
    {
        drag.Start(pos);
        uiAniVO.Clear();
    }

    /// <inheritdoc cref="StartMoveContent"/>
    public void MoveContent(Vector2 pos) => UpdateAllPos(drag.Follow(pos, isSideways));

    /// <summary>The queue keeps scrolling by inertia, starting at the speed of the last step.</summary>
    /// <inheritdoc cref="StartMoveContent"/>
    public void EndMoveContent(Vector2 pos)
    {
        if (drag.IsActive) releaseSpeed = drag.Follow(pos, isSideways);
        drag.End();
        slidToBottomCallbackEnable = true;
    }

    /// <summary>Scrolls the entry to the start of the viewport, or as close as the scroll range allows.</summary>
    public void AttachIndexToTop(int index) => UpdateAllPos((Find(index) == null ? 0 : layout.StartOf(index)) - scrolled);

    /// <summary>Scrolls to the newest entry.</summary>
    /// <param name="isTween">Animates the scroll.</param>
    public void SetLastestToBottom(bool isTween)
    {
        var end = Math.Max(scrolled, ClampToEnd(double.MaxValue));
        if (!isTween)
        {
            scrolled = end;
            UpdateShowAndHide();
            return;
        }
        (tweenFrom, tweenTo) = (scrolled, end);
        uiAniVO.Clear();
        uiAniVO.SetTween(TweenDuration);
    }

    /// <summary>Closes any gap after the newest entry, late in this frame.</summary>
    public void MoveToBottom() => isSizeChanged |= dataList.Count > 0;

    /// <summary>True if the queue is scrolled to its end.</summary>
    public bool IsOnBottom() => MaxScroll <= scrolled;

    /// <summary>Pixels left to scroll; negative if there is a gap after the newest entry. Negated when horizontal.</summary>
    public float GetToBottomDis()
    {
        if (dataList.Count == 0) return 0;
        var left = (float)(MaxScroll - scrolled);
        return isSideways ? -left : left;
    }

    /// <param name="callback">Called once per drag when the user drags past the end.</param>
    public void SetSliderToBottomCallback(BaseDelegate callback) =>
        (slidToBottomCallback, slidToBottomCallbackEnable) = (callback, true);

    double ClampToEnd(double offset) => Math.Min(offset, Math.Max(0, MaxScroll));

    void UpdateTweenPos()
    {
        if (uiAniVO.IsEnd) return;
        uiAniVO.SpendTime(App.Current.Clock.Delta);
        // Clamp, because entries may have been removed during the animation.
        scrolled = ClampToEnd(tweenFrom + ((tweenTo - tweenFrom) * uiAniVO.Progress));
        UpdateShowAndHide();
    }

    /// <summary>Scrolls by the step, clamped to the ends. Hitting an end stops the inertia.</summary>
    void UpdateAllPos(double step)
    {
        if (step == 0 || (step > 0 && MaxScroll < 0)) return;
        var wasAtEnd = MaxScroll == scrolled;
        var target = scrolled + step;
        scrolled = Math.Max(0, ClampToEnd(target));
        if (scrolled != target) releaseSpeed = 0;
        isSizeChanged = true;
        if (step < 0)
        {
            slidToBottomCallbackEnable = true;
        }
        else if (wasAtEnd && slidToBottomCallbackEnable && slidToBottomCallback != null)
        {
            slidToBottomCallbackEnable = false;
            slidToBottomCallback();
        }
    }

    /// <summary>Updates the viewport and layout if the queue has moved or been resized.</summary>
    void UpdateRect()
    {
        if (Area != lastArea) isSizeChanged = true;
        lastArea = Area;
        if (View == lastView) return;
        lastView = View;
        foreach (var entry in shownList) entry.artContent!.UIPnl?.PanelArea = lastView;
    }
}
