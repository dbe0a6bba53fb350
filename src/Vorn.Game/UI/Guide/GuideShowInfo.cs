using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Selects the text box's arrow and its side. With <see cref="Left"/> the element is to the left of the box, but with
/// <see cref="Up"/> the box is above the element.
/// </summary>
public enum GuideTextDirection
{
    Left = 1,
    Right,
    Up,
    Down,
}

/// <summary>The element that a tutorial step points at, and how it does so.</summary>
public sealed class GuideShowInfo
{
    public readonly string uiPnlId = "", uiElemId = "";
    public readonly bool hasFinger, hasCircle, hasShrink;

    /// <summary>0 for no text box.</summary>
    public readonly uint textId;

    public readonly GuideTextDirection textDir;

    public GuideShowInfo(uint uiNameId, uint pointerTypeId, uint word, uint pointerDirection)
    {
        if (GuideTable.GetGuideUINamePathByID(uiNameId) is [var panel, var element])
        {
            uiPnlId = panel;
            uiElemId = element;
        }
        var kinds = GuideTable.GetGuidePointTypeByID(pointerTypeId) ?? [];
        hasFinger = kinds.Contains("1");
        hasCircle = kinds.Contains("2");
        hasShrink = kinds.Contains("3");
        textId = word;
        textDir = (GuideTextDirection)pointerDirection;
    }

    GuideShowInfo()
    {
        uiPnlId = "leftbar";
        uiElemId = "close_btn";
        hasFinger = true;
        hasShrink = true;
    }

    /// <summary>Null while the panel is not in use.</summary>
    internal UICompInstance? Panel => UICompInstanceManager.Instance.GetUsingUIPanel(uiPnlId);

    internal UIComponent? Element => Panel?.GetElement(uiElemId);

    /// <summary>The pointer at the button that leads back to the main screen.</summary>
    public static GuideShowInfo CreateGuideBackInfo() => new();
}
