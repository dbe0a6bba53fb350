using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The touch area of a list or queue cell. Distinguishes taps from drags and finds the button that was tapped.
/// </summary>
sealed class CellTouch
{
    /// <summary>A touch that moves further than this fraction of the screen height is a drag.</summary>
    const float DragThreshold = 0.01f;

    readonly UICompInstance panel;
    readonly Func<Rect> view;
    readonly string triggerID;
    readonly Vector2 memberSize;
    readonly Action<string?> selectedCallback;
    readonly ElementTriggerAeraContainer etAreaContainer = new();
    ViewTrigger? viewTrigger;
    (Vector2 Position, float Time)? press;

    /// <param name="view">Returns the viewport of the list or queue, in screen space.</param>
    /// <param name="selectedCallback">Receives the id of the tapped button, or null if no button was hit.</param>
    public CellTouch(
        UICompInstance panel, string triggerID, Vector2 memberSize, Func<Rect> view, Action<string?> selectedCallback)
    {
        this.panel = panel;
        this.triggerID = triggerID;
        this.view = view;
        this.memberSize = memberSize;
        this.selectedCallback = selectedCallback;
        etAreaContainer.Init(panel);
    }

    /// <summary>Called when the touch is cancelled.</summary>
    public Action? Cancelled { get; init; }

    /// <summary>The maximum duration of a tap, in seconds.</summary>
    public required float MaxTapDuration { get; init; }

    static float Now => App.Current.Clock.Time;

    /// <param name="depth">The touch priority.</param>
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

    /// <inheritdoc cref="ElementTriggerAeraContainer.Update"/>
    public void UpdateButtons() => etAreaContainer.Update();

    public void Destroy()
    {
        RemoveTrigger();
        etAreaContainer.Destroy();
    }

    /// <summary>Cells move constantly, so the hit area is updated only here, when a touch is tested against it.</summary>
    bool IsClickPointInMask(UITriggerAera area, Vector2 point)
    {
        if (!panel.GameObj.Exists()) return false;
        area.Center = panel.GetGOPos();
        area.SetRect(area.Center - (memberSize / 2), area.Center + (memberSize / 2));
        // Cells may be adjacent, and a tap on a shared edge must hit only one of them.
        if (!view().Contains(point) || !Rect.Between(area.RectMin, area.RectMax).Contains(point)) return false;
        // The list itself may be in a scroll view.
        return !Mask.Clips(panel.GameObj.Transform, point);
    }

    void PressDownElement(string name, Vector2 pos)
    {
        press = (pos, Now);
        UpdateButtons();
        etAreaContainer.CheckIfElementTriggerDownActive(pos);
    }

    void ReleaseUpElement(string name, Vector2 pos)
    {
        var isSelected = IsSelectEvent(pos);
        press = null;
        if (!isSelected)
        {
            etAreaContainer.CancelDown();
            return;
        }
        etAreaContainer.ReleaseUp();
        var button = etAreaContainer.CheckIfElementTriggerUpActive(pos);
        selectedCallback(string.IsNullOrEmpty(button) ? null : button);
    }

    void CancelElement(string name, Vector2 pos)
    {
        etAreaContainer.CancelDown();
        press = null;
        Cancelled?.Invoke();
    }

    bool IsSelectEvent(Vector2 releasePos) =>
        press is var (pressPos, time)
        && Vector2.Distance(pressPos, releasePos) <= UIRoot.screenHight * DragThreshold
        && Now - time <= MaxTapDuration;
}
