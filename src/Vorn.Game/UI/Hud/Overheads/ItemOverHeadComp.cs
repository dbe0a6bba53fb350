/*
 * Labels a dropped item by moving only its text element to the item's head, where the base class
 * would move the whole panel.
 */
using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The name of a dropped item, in the colours of its quality.</summary>
public sealed class ItemOverHeadComp() : HUDUIComp("itemhud")
{
    const string NameId = "playerhudtext";

    internal override void Follow()
    {
        if (actor != null) textView?.SetPosition(new Vector3(HeadOnScreen(actor), 0), adaptResolution: false, directly: true);
    }

    private protected override void FindElements(UICompInstance panel) => textView = panel.GetTextViewByID(NameId);

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        panel.SetTextByID(NameId, nickname);
        // Set even without item data, so that a reused panel does not keep the previous item's
        // colours.
        panel.SetGradientColor(NameId, (owner.ActData as OnLineItemData)?.GetTextColor() ?? ["", "", "", ""]);
    }
}
