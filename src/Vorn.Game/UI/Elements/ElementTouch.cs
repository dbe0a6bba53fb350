using Vorn.Engine;

namespace Vorn.UI;

/// <summary>An element's touch area, which is kept over the element's rect, and its press feedback.</summary>
sealed class ElementTouch(ElementLayout layout)
{
    /// <summary>Null unless touch callbacks are registered for the element.</summary>
    public ViewTrigger? Trigger { get; set; }

    /// <summary>Null if the element's description has no feedback.</summary>
    public UIFeedBack? feedBack { get; set; }

    /// <summary>Returns false if there is no touch area.</summary>
    public bool SetActive(bool isActive)
    {
        if (isActive)
        {
            Trigger?.Active();
        }
        else
        {
            Trigger?.DeActive();
            // The area no longer reports the end of a touch.
            Release();
        }
        return Trigger != null;
    }

    public void Press() => feedBack?.Status = UIFeedBack.FeedBackStatus.pressDown;

    public void Release() => feedBack?.Status = UIFeedBack.FeedBackStatus.releaseUp;

    /// <summary>Centres the area on the element.</summary>
    public void MoveArea()
    {
        if (Trigger != null && layout.Center is { } center) Trigger.Set2DPos(center);
    }

    public void ResizeArea(Rect rect) => Trigger?.TriggerAera?.SetRect(rect.Min, rect.Max);
}
