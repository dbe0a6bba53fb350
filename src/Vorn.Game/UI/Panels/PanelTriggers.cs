using Vorn.Core;

namespace Vorn.UI;

/// <summary>The touch areas that a panel's current owner has registered.</summary>
sealed class PanelTriggers
{
    readonly List<ViewTrigger> triggerAreaList = [];

    public ViewTrigger? FindByTriggerId(string? id) => triggerAreaList.Find(trigger => trigger.ID == id);

    public ViewTrigger? FindByElementId(string? id) => triggerAreaList.Find(trigger => trigger.CompID == id);

    /// <summary>Registers the area with the input manager, and routes its touches through the trigger.</summary>
    /// <param name="withMoves">If false, a finger that leaves the area cancels the touch.</param>
    public void Add(ViewTrigger trigger, UITriggerAera area, bool withMoves)
    {
        area.SetDelegate(
            trigger.TriggerOnPress, withMoves ? trigger.TriggerOnMove : null, trigger.TriggerOnRelease, trigger.TriggerOnOutSide,
            trigger.TriggerOnCancel);
        trigger.SetTriggerAera(area);
        InputManager.Instance.RegistUITrigger(area);
        triggerAreaList.Add(trigger);
    }

    public void Remove(ViewTrigger? trigger)
    {
        if (trigger == null) return;
        trigger.Destroy();
        triggerAreaList.Remove(trigger);
    }

    public void Clear()
    {
        foreach (var trigger in triggerAreaList) trigger.Destroy();
        triggerAreaList.Clear();
    }
}
