using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Hit-tests the buttons of a list or queue cell. The whole cell is one touch area; this class finds the touched button.
/// </summary>
public sealed class ElementTriggerAeraContainer
{
    readonly List<ElementTriggerAera> pressed = [];
    // Parallel to the panel's button list; null for buttons without a custom id.
    ElementTriggerAera?[] elementTriggerAreaArray = [];
    UICompInstance? uiPnl;

    public void Init(UICompInstance compInstance)
    {
        uiPnl = compInstance;
        CreateElementTriggerAreaArray(compInstance.GetAllButtonView());
    }

    /// <summary>Rebuilds the bounds of all buttons.</summary>
    public void Update()
    {
        if (uiPnl?.GameObj.Exists() == true) CreateElementTriggerAreaArray(uiPnl.GetAllButtonView());
    }

    /// <summary>Recomputes the bounds of one button after it has moved.</summary>
    public void ReInitElementTriggerAera(string compID)
    {
        var button = uiPnl?.GetButtonViewByID(compID);
        if (button == null) return;
        Array.Find(elementTriggerAreaArray, area => area?.id == compID)?.Init(button);
    }

    /// <summary>Presses every button at this point.</summary>
    public void CheckIfElementTriggerDownActive(Vector2 pos)
    {
        pressed.AddRange(AreasAt(pos));
        foreach (var area in pressed) area.PressDown();
    }

    /// <summary>Returns the id of the button at this point. If several overlap, the last in the panel wins.</summary>
    public string? CheckIfElementTriggerUpActive(Vector2 absPoint) => AreasAt(absPoint).LastOrDefault()?.id;

    /// <summary>Ends the press of the buttons without a tap.</summary>
    public void CancelDown()
    {
        foreach (var area in pressed) area.Cancel();
        pressed.Clear();
    }

    /// <summary>Releases the pressed buttons, which play their tap sounds.</summary>
    internal void ReleaseUp()
    {
        foreach (var area in pressed) area.ReleaseUp();
        pressed.Clear();
    }

    public void Destroy()
    {
        pressed.Clear();
        foreach (var area in elementTriggerAreaArray) area?.Destroy();
        elementTriggerAreaArray = [];
    }

    void CreateElementTriggerAreaArray(List<ButtonView> bvArray) =>
        elementTriggerAreaArray = [.. bvArray.Select(static button =>
        {
            if (string.IsNullOrEmpty(button.CustomID)) return null;
            var area = new ElementTriggerAera();
            area.Init(button);
            return area;
        })];

    ElementTriggerAera[] AreasAt(Vector2 point)
    {
        if (uiPnl?.GameObj is not { } panel || !panel.Exists()) return [];
        var inPanel = point - panel.Transform.Position.Xy();
        return Array.FindAll(elementTriggerAreaArray, area => area?.CheckPoint(inPanel) == true)!;
    }
}
