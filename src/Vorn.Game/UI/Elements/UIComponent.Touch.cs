using System.Numerics;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>The element's own touch handling, which runs before the registered callbacks.</summary>
public partial class UIComponent
{
    // The touch area must be moved to the element's new position.
    bool hasCacheTriggerPos;

    /// <summary>Overridden by lists and queues to search their cells.</summary>
    public virtual ViewTrigger? FindTriggerInListOrQueueWithSameID(string id) => null;

    public virtual void SetViewTrigger(ViewTrigger vt) => viewTrigger = vt;

    /// <summary>Enables the touch area if the element is visible.</summary>
    public virtual bool TriggerActive()
    {
        if (viewTrigger == null || !IsActuallyShowing) return false;
        viewTrigger.Active();
        return true;
    }

    public virtual bool TriggerDeactive()
    {
        viewTrigger?.DeActive();
        return viewTrigger != null;
    }

    public virtual void OnPressDown() => SetFeedBack(UIFeedBack.FeedBackStatus.pressDown);

    public virtual void OnMove() { }

    public virtual void OnReleaseUp() => SetFeedBack(UIFeedBack.FeedBackStatus.releaseUp);

    public virtual void OnCancel() => SetFeedBack(UIFeedBack.FeedBackStatus.releaseUp);

    /// <summary>Called when the mouse wheel turns over the touch area. Positive is up.</summary>
    internal virtual void OnWheel(float notches) { }

    /// <param name="type">0: none, 1: darken, 2: shrink. Ignored if the element's description has no feedback.</param>
    [ForScripts]
    public void SetFeedBackType(int type) => feedBack?.SetFeedBackType((UIFeedBack.FeedBackType)type);

    [ForScripts]
    public void ResetFeedBackType()
    {
        if (elementData != null) SetFeedBackType(elementData.feedBackType);
    }

    /// <summary>Moves the touch area to the element's current position.</summary>
    [ForScripts]
    public void UpdateTriggerPos()
    {
        hasCacheTriggerPos = false;
        if (viewTrigger == null || rtComp == null) return;
        viewTrigger.Set2DPos(Transform.Position.Xy() + ((new Vector2(0.5f) - rtComp.Pivot) * rtComp.Size));
    }

    /// <summary>Resizes the touch area to match the element, and repositions it on the next update.</summary>
    void ResizeTrigger()
    {
        if (viewTrigger?.TriggerAera is not { } area) return;
        var rect = GetRect(true);
        area.SetRect(rect.Min, rect.Max);
        hasCacheTriggerPos = true;
    }

    void SetFeedBack(UIFeedBack.FeedBackStatus status)
    {
        if (feedBack != null) feedBack.Status = status;
    }
}
