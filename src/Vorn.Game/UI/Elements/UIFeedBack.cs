using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Makes an element shrink or darken while it is pressed, and come back when it isn't. Steps are counted in frames.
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

    UIFeedBack(UIComponent uiElem, FeedBackType type) => (this.uiElem, feedBackType) = (uiElem, type);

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

    /// <summary>Only what is pressed can be released.</summary>
    public FeedBackStatus Status
    {
        get => status;
        set
        {
            if (value == status || (value == FeedBackStatus.releaseUp && status != FeedBackStatus.pressDown)) return;
            (status, frame) = (value, 0);
        }
    }

    /// <summary>None for an element that is to have no feedback.</summary>
    public static UIFeedBack? Create(UIComponent? uiElem, ElementData? elemData)
    {
        if (uiElem == null || elemData == null) return null;
        var type = (FeedBackType)elemData.feedBackType;
        return type is FeedBackType.darken or FeedBackType.shrink ? new UIFeedBack(uiElem, type) : null;
    }

    /// <summary>What it has changed of the element stays so.</summary>
    public void SetFeedBackType(FeedBackType feedBackType) =>
        (Status, this.feedBackType) = (FeedBackStatus.off, feedBackType);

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
        var share = 1 - (SHRINK_SCALE * (SHRINK_STAGE_FRAME - frame));
        // A mirrored element comes back at once.
        if (frame < SHRINK_STAGE_FRAME && originScale.X * share <= originScale.X)
        {
            SetScale(share);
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

    void SetScale(float share) => uiElem.SetScale(new Vector3(originScale * share, 0), isTemp: true);

    void SetLight(float share) =>
        uiElem.SetColor(new Color(originColor.R * share, originColor.G * share, originColor.B * share), isTemp: true);
}
