using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The buttons of a list's or queue's cell. The whole cell is one touch area; this tells which of its buttons a touch meant.
/// </summary>
public sealed class ElementTriggerAeraContainer
{
    // At the places that the buttons have in the panel; those without an id can't be told apart and have none.
    ElementTriggerAera?[] elementTriggerAeraArray = [];
    UICompInstance? uiPnl;

    public void Init(UICompInstance compInstance)
    {
        uiPnl = compInstance;
        CreateElementTriggerAeraArray(compInstance.GetAllButtonView());
    }

    /// <summary>Takes the buttons anew.</summary>
    public void Update()
    {
        if (uiPnl?.GameObj.Exists() == true) CreateElementTriggerAeraArray(uiPnl.GetAllButtonView());
    }

    /// <summary>A button may have moved.</summary>
    public void ReInitElementTriggerAera(string compID)
    {
        var button = uiPnl?.GetButtonViewByID(compID);
        if (button == null) return;
        Array.Find(elementTriggerAeraArray, area => area?.id == compID)?.Init(button);
    }

    /// <summary>Shows each button at this point as pressed.</summary>
    public void CheckIfElementTriggerDownActive(Vector2 pos)
    {
        foreach (var area in At(pos)) area.PressDown();
    }

    /// <summary>The id of the button at this point, the last one in the panel when several overlap.</summary>
    public string? CheckIfElementTriggerUpActive(Vector2 absPoint) => At(absPoint).LastOrDefault()?.id;

    public void CancelDown()
    {
        foreach (var area in elementTriggerAeraArray) area?.ReleaseUp();
    }

    public void Destroy()
    {
        foreach (var area in elementTriggerAeraArray) area?.Destroy();
        elementTriggerAeraArray = [];
    }

    void CreateElementTriggerAeraArray(List<ButtonView> bvArray) =>
        elementTriggerAeraArray = [.. bvArray.Select(static button =>
        {
            if (string.IsNullOrEmpty(button.CustomID)) return null;
            var area = new ElementTriggerAera();
            area.Init(button);
            return area;
        })];

    ElementTriggerAera[] At(Vector2 point)
    {
        if (uiPnl?.GameObj is not { } panel || !panel.Exists()) return [];
        var inPanel = point - panel.Transform.Position.Xy();
        return Array.FindAll(elementTriggerAeraArray, area => area?.CheckPoint(inPanel) == true)!;
    }
}
