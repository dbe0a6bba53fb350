using System.Numerics;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>What touches do to an element before anybody else hears of them.</summary>
public partial class UIComponent
{
    // The area has to follow the element to its new place.
    bool hasCacheTriggerPos;

    /// <summary>Lists and queues look through their cells.</summary>
    public virtual ViewTrigger? FindTriggerInListOrQueueWithSameID(string id) => null;

    public virtual void SetViewTrigger(ViewTrigger vt) => viewTrigger = vt;

    /// <summary>Lets it take touches if it is seen.</summary>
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

    /// <summary>The mouse's wheel turned over its touch area; upwards positive.</summary>
    internal virtual void OnWheel(float notches) { }

    /// <param name="type">0 none, 1 darkens, 2 shrinks. An element that was described without feedback gets none.</param>
    [ForScripts]
    public void SetFeedBackType(int type) => feedBack?.SetFeedBackType((UIFeedBack.FeedBackType)type);

    [ForScripts]
    public void ResetFeedBackType()
    {
        if (elementData != null) SetFeedBackType(elementData.feedBackType);
    }

    /// <summary>Moves its touch area to where it is now.</summary>
    [ForScripts]
    public void UpdateTriggerPos()
    {
        hasCacheTriggerPos = false;
        if (viewTrigger == null || rtComp == null) return;
        viewTrigger.Set2DPos(Transform.Position.Xy() + ((new Vector2(0.5f) - rtComp.Pivot) * rtComp.Size));
    }

    /// <summary>Its touch area gets the size that it has now, and soon its place.</summary>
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
