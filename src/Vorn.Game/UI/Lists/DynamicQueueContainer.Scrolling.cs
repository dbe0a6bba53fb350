using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>How a queue is moved, and how it follows its newest entry. Steps are pixels towards that.</summary>
public sealed partial class DynamicQueueContainer
{
    /// <summary>What is left of the speed after a frame without a finger.</summary>
    const double Damp = 0.8;

    /// <summary>Pixels a frame, squared. Slower than that, it stands.</summary>
    const double Still = 0.1;

    /// <summary>Seconds.</summary>
    const float GlideTime = 1;

    readonly Drag drag = new();
    readonly UIElemTween uiAniVO = new() { IsEnd = true };
    double scrolled, releaseSpeed, glideFrom, glideTo;
    BaseDelegate? slidToBottomCallback;
    bool slidToBottomCallbackEnable;

    /// <summary>How far it is scrolled when the newest entry ends at the edge; below 0 when the entries don't fill it.</summary>
    double End => layout.Length - ViewLength;

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        UpdateTweenPos();
        if (releaseSpeed == 0) return;
        releaseSpeed *= Damp;
        UpdateAllPos(releaseSpeed);
        if (releaseSpeed * releaseSpeed < Still) releaseSpeed = 0;
    }

    /// <summary>Late in each frame: brings all to where it belongs after the changes of the frame.</summary>
    public void DoWhenSizeChange()
    {
        UpdateRect();
        if (!isSizeChanged) return;
        scrolled = Inside(scrolled);
        UpdateShowAndHide();
        isSizeChanged = false;
    }

    /// <param name="pos">Where the finger is.</param>
    public void StartMoveContent(Vector2 pos)
    {
        drag.Start(pos);
        uiAniVO.Clear();
    }

    /// <inheritdoc cref="StartMoveContent"/>
    public void MoveContent(Vector2 pos) => UpdateAllPos(drag.Follow(pos, isSideways));

    /// <summary>The queue goes on at the speed of the last step.</summary>
    /// <inheritdoc cref="StartMoveContent"/>
    public void EndMoveContent(Vector2 pos)
    {
        if (drag.IsOn) releaseSpeed = drag.Follow(pos, isSideways);
        drag.End();
        slidToBottomCallbackEnable = true;
    }

    /// <summary>Has an entry begin where the view begins, as far as there are enough behind it.</summary>
    public void AttachIndexToTop(int index) => UpdateAllPos((Find(index) == null ? 0 : layout.BeginningOf(index)) - scrolled);

    /// <summary>Shows the newest entry.</summary>
    /// <param name="isTween">Glides there.</param>
    public void SetLastestToBottom(bool isTween)
    {
        var end = Math.Max(scrolled, Inside(double.MaxValue));
        if (!isTween)
        {
            scrolled = end;
            UpdateShowAndHide();
            return;
        }
        (glideFrom, glideTo) = (scrolled, end);
        uiAniVO.Clear();
        uiAniVO.SetTween(GlideTime);
    }

    /// <summary>Closes a gap behind the newest entry, late in this frame.</summary>
    public void MoveToBottom() => isSizeChanged |= dataList.Count > 0;

    /// <summary>Nothing of the newest entry is out of view.</summary>
    public bool IsOnBottom() => End <= scrolled;

    /// <summary>Pixels that the newest entry is out of view; below 0 for a gap behind it. Sideways, the signs change.</summary>
    public float GetToBottomDis()
    {
        if (dataList.Count == 0) return 0;
        var left = (float)(End - scrolled);
        return isSideways ? -left : left;
    }

    /// <param name="callback">Called when somebody drags on at the end, once for each drag.</param>
    public void SetSliderToBottomCallback(BaseDelegate callback) =>
        (slidToBottomCallback, slidToBottomCallbackEnable) = (callback, true);

    double Inside(double place) => Math.Min(place, Math.Max(0, End));

    void UpdateTweenPos()
    {
        if (uiAniVO.IsEnd) return;
        uiAniVO.SpendTime(App.Current.Clock.Delta);
        // Entries may have gone meanwhile.
        scrolled = Inside(glideFrom + ((glideTo - glideFrom) * uiAniVO.Progress));
        UpdateShowAndHide();
    }

    /// <summary>Moves everything, but not beyond the ends, where it stops.</summary>
    void UpdateAllPos(double step)
    {
        if (step == 0 || (step > 0 && End < 0)) return;
        var wasAtEnd = End == scrolled;
        var wanted = scrolled + step;
        scrolled = Math.Max(0, Inside(wanted));
        if (scrolled != wanted) releaseSpeed = 0;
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

    /// <summary>The queue may have moved or got another size.</summary>
    void UpdateRect()
    {
        if (Area != lastArea) isSizeChanged = true;
        lastArea = Area;
        if (View == lastView) return;
        lastView = View;
        foreach (var entry in shownList) entry.artContent!.UIPnl?.PanelArea = lastView;
    }
}
