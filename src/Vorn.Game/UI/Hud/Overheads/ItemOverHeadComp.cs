using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The name of a dropped item, in the colours of its quality.</summary>
public sealed class ItemOverHeadComp() : HUDUIComp("itemhud")
{
    const string NameId = "playerhudtext";

    public override void UILoaded(string compName, UICompInstance compInstance, int? asElemIndex)
    {
        base.UILoaded(compName, compInstance, asElemIndex);
        textView = compInstance.GetTextViewByID(NameId);
    }

    public override void Show(Actor actor)
    {
        base.Show(actor);
        overHeadContent = nickname;
        hudComp?.SetTextByID(NameId, overHeadContent);
        hudComp?.SetGradientColor(NameId, (actor.ActData as OnLineItemData)?.GetTextColor() ?? ["", "", "", ""]);
    }

    public override void OnLateProcess() => Follow();

    internal override void Follow()
    {
        if (actor != null) textView?.SetPosition(new Vector3(HeadOnScreen(actor), 0), adaptRelolution: false, directly: true);
    }
}
