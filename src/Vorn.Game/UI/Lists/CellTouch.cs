using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The touch area over a cell of a list or queue. It tells a tap from a drag, and which button of the cell the tap meant.
/// </summary>
sealed class CellTouch
{
    /// <summary>A finger that moved by more than this share of the screen's height drags.</summary>
    const float DragShare = 0.01f;

    readonly UICompInstance panel;
    readonly Func<Rect> view;
    readonly string triggerID;
    readonly Vector2 memberSize;
    readonly Action<string?> selectedCallback;
    readonly ElementTriggerAeraContainer etAeraContainer = new();
    ViewTrigger? viewTrigger;
    (Vector2 Place, float Time)? press;

    /// <param name="view">The part of the screen that shows the list or queue.</param>
    /// <param name="selectedCallback">Gets the id of the button that was tapped, or none.</param>
    public CellTouch(
        UICompInstance panel, string triggerID, Vector2 memberSize, Func<Rect> view, Action<string?> selectedCallback)
    {
        (this.panel, this.triggerID, this.view) = (panel, triggerID, view);
        (this.memberSize, this.selectedCallback) = (memberSize, selectedCallback);
        etAeraContainer.Init(panel);
    }

    /// <summary>Called when the finger turned out to want something else.</summary>
    public Action? Cancelled { get; init; }

    /// <summary>Seconds that a tap may last.</summary>
    public required float Longest { get; init; }

    static float Now => App.Current.Clock.Time;

    /// <param name="depth">The touch level.</param>
    public void AddTrigger(int depth)
    {
        RemoveTrigger();
        var area = new UITriggerAera();
        area.checkClickInArea = point => IsClickPointInMask(area, point);
        area.SetSquareArea(triggerID, depth, Vector2.Zero, Vector2.Zero);
        area.SetDelegate(PressDownElement, null, ReleaseUpElement, null, CancelElement);
        viewTrigger = panel.RegistButtonTrigger(area);
    }

    public void RemoveTrigger()
    {
        panel.DestroyViewTrigger(viewTrigger);
        viewTrigger = null;
    }

    public void SetActive(bool active)
    {
        if (active) viewTrigger?.Active();
        else viewTrigger?.DeActive();
    }

    /// <summary>Buttons may have moved.</summary>
    public void UpdateButtons() => etAeraContainer.Update();

    public void Destroy()
    {
        RemoveTrigger();
        etAeraContainer.Destroy();
    }

    /// <summary>Cells move all the time, alone or with what they lie in, but only a finger has to know where they are.</summary>
    bool IsClickPointInMask(UITriggerAera area, Vector2 point)
    {
        if (!panel.GameObj.Exists()) return false;
        area.Center = panel.GetGOPos();
        area.SetRect(area.Center - (memberSize / 2), area.Center + (memberSize / 2));
        // Cells may touch each other, and a tap on the line between them means one.
        return view().Contains(point) && Rect.Between(area.RectMin, area.RectMax).Contains(point);
    }

    void PressDownElement(string name, Vector2 pos)
    {
        press = (pos, Now);
        etAeraContainer.CheckIfElementTriggerDownActive(pos);
    }

    void ReleaseUpElement(string name, Vector2 pos)
    {
        etAeraContainer.CancelDown();
        var isSelected = IsSelectEvent(pos);
        press = null;
        if (!isSelected) return;
        var button = etAeraContainer.CheckIfElementTriggerUpActive(pos);
        selectedCallback(string.IsNullOrEmpty(button) ? null : button);
    }

    void CancelElement(string name, Vector2 pos)
    {
        etAeraContainer.CancelDown();
        press = null;
        Cancelled?.Invoke();
    }

    bool IsSelectEvent(Vector2 releasePos) =>
        press is var (place, time)
        && Vector2.Distance(place, releasePos) <= UIRoot.screenHight * DragShare
        && Now - time <= Longest;
}
