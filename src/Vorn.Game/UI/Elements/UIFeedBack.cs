using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Shrinks or darkens an element while it is pressed and restores it on release. The animation is timed in frames.
/// </summary>
public sealed class UIFeedBack
{
    public const float SHRINK_SCALE = 0.03f;
    public const int SHRINK_STAGE_FRAME = 5;
    public const float DARKEN_SCALE = 0.06f;
    public const int DARKEN_STAGE_FRAME = 5;

    readonly UIComponent uiElem;
    FeedBackType feedBackType;
    FeedBackStatus status;
    int frame;
    Vector2 originScale;
    Color originColor;

    UIFeedBack(UIComponent uiElem, FeedBackType type)
    {
        this.uiElem = uiElem;
        feedBackType = type;
    }

    public enum FeedBackType
    {
        none,
        darken,
        shrink,
        max,
    }

    public enum FeedBackStatus
    {
        off,
        pressDown,
        releaseUp,
    }

    /// <summary>Setting releaseUp is ignored unless the status is pressDown.</summary>
    public FeedBackStatus Status
    {
        get => status;
        set
        {
            if (value == status || (value == FeedBackStatus.releaseUp && status != FeedBackStatus.pressDown)) return;
            // A press that ends before its first update has changed nothing that could be restored.
            status = value == FeedBackStatus.releaseUp && frame == 0 ? FeedBackStatus.off : value;
            frame = 0;
        }
    }

    /// <summary>Returns null if the description specifies no feedback.</summary>
    public static UIFeedBack? Create(UIComponent? uiElem, ElementData? elemData)
    {
        if (uiElem == null || elemData == null) return null;
        var type = (FeedBackType)elemData.feedBackType;
        return type is FeedBackType.darken or FeedBackType.shrink ? new UIFeedBack(uiElem, type) : null;
    }

    /// <summary>Stops any running feedback without restoring the element's scale or colour.</summary>
    public void SetFeedBackType(FeedBackType feedBackType)
    {
        Status = FeedBackStatus.off;
        this.feedBackType = feedBackType;
    }

    public void Update()
    {
        if (status == FeedBackStatus.off) return;
        if (feedBackType == FeedBackType.shrink) Shrink();
        else if (feedBackType == FeedBackType.darken) Darken();
        frame++;
    }

    void Shrink()
    {
        if (status == FeedBackStatus.pressDown)
        {
            if (frame == 0) originScale = uiElem.GetScale(true);
            if (frame < SHRINK_STAGE_FRAME) SetScale(1 - (SHRINK_SCALE * frame));
            return;
        }
        var factor = 1 - (SHRINK_SCALE * (SHRINK_STAGE_FRAME - frame));
        // An element with a negative X scale is restored immediately.
        if (frame < SHRINK_STAGE_FRAME && originScale.X * factor <= originScale.X)
        {
            SetScale(factor);
            return;
        }
        uiElem.UpdateScale();
        status = FeedBackStatus.off;
    }

    void Darken()
    {
        if (status == FeedBackStatus.pressDown)
        {
            if (frame == 0) originColor = uiElem.GetColor(true);
            if (frame < DARKEN_STAGE_FRAME) SetLight(1 - (DARKEN_SCALE * frame));
            return;
        }
        if (frame < DARKEN_STAGE_FRAME)
        {
            SetLight(1 - (DARKEN_SCALE * (DARKEN_STAGE_FRAME - frame)));
            return;
        }
        uiElem.UpdateColor(null);
        status = FeedBackStatus.off;
    }

    void SetScale(float factor) => uiElem.SetScale(new Vector3(originScale * factor, 0), isTemp: true);

    void SetLight(float factor) =>
        uiElem.SetColor(new Color(originColor.R * factor, originColor.G * factor, originColor.B * factor), isTemp: true);
}
