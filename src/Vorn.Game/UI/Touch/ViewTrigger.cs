using System.Globalization;
using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Binds a touch area to a panel element. Each touch goes first to the element, for visual feedback, and then to the
/// registered callback.
/// </summary>
public sealed class ViewTrigger
{
    // Touch levels of the UI layers, front to back.
    public const int MIN = 1;
    public const int GUIDE_TRIGGER_LEVEL = 1;
    public const int LEVE_LSEVEN_DEPTH = 10; // sic
    public const int LEVEL_SIX_DEPTH = 30;
    public const int LEVEL_FIVE_DEPTH = 50;
    public const int LEVEL_FOUR_DEPTH = 70;
    public const int LEVEL_THREE_DEPTH = 90;
    public const int LEVEL_TWO_DEPTH = 110;
    public const int LEVEL_ONE_DEPTH = 130;
    public const int MAIN_VIEW = 150;
    public const int SCREEN_TO_SCENERAY = 165;
    public const int MAX = 166;

    /// <summary>Operation code for a press in the report to the server.</summary>
    const int PressOperation = 1;

    readonly UIComponent? comp;
    BaseDelegate<string, Vector2>? OnPress, OnMove, OnRelease, OnOutSide, OnCancel;
    UITriggerAera? uiTriggerArea;
    BaseDelegate<int, string?>? orgElementSelectedCallback;

    public ViewTrigger() { }

    /// <param name="comp">The element; this trigger is assigned to it.</param>
    public ViewTrigger(UIComponent comp)
    {
        this.comp = comp;
        comp.SetViewTrigger(this);
    }

    public UITriggerAera? TriggerAera => uiTriggerArea; // sic

    /// <summary>The element id, or the trigger id if the area has no element.</summary>
    public string? ID => uiTriggerArea?.ElementCid ?? uiTriggerArea?.TriggerId;

    public string? CompID => comp?.CustomID;

    public int Depth => uiTriggerArea?.Level ?? -1;

    /// <summary>The area's corners: lower left, upper right.</summary>
    public Vector4 Size =>
        uiTriggerArea is { } area ? new Vector4(area.RectMin, area.RectMax.X, area.RectMax.Y) : Vector4.Zero;

    /// <summary>If set, presses are reported to the server under this panel id.</summary>
    public string? PanelViewName { get; set; }

    public void SetTriggerAera(UITriggerAera triggerArea)
    {
        uiTriggerArea = triggerArea;
        if (comp != null) triggerArea.OnWheel = comp.OnWheel;
    }

    public void SetDelegate(
        BaseDelegate<string, Vector2>? OnPress, BaseDelegate<string, Vector2>? OnMove, BaseDelegate<string, Vector2>? OnRelease,
        BaseDelegate<string, Vector2>? OnOutSide)
    {
        this.OnPress = OnPress;
        this.OnMove = OnMove;
        this.OnRelease = OnRelease;
        this.OnOutSide = OnOutSide;
    }

    public void SetDelegate(
        BaseDelegate<string, Vector2>? OnPress, BaseDelegate<string, Vector2>? OnMove, BaseDelegate<string, Vector2>? OnRelease,
        BaseDelegate<string, Vector2>? OnOutSide, BaseDelegate<string, Vector2>? OnCancel)
    {
        SetDelegate(OnPress, OnMove, OnRelease, OnOutSide);
        this.OnCancel = OnCancel;
    }

    public void TriggerOnPress(string id, Vector2 pos)
    {
        comp?.OnPressDown();
        OnPress?.Invoke(id, pos);
        if (string.IsNullOrEmpty(PanelViewName)) return;
        var scene = LevelManager.Instance.CurrentDupID.ToString(CultureInfo.InvariantCulture);
        ActorManager.Instance.SendReportOneActionMonitorReq(scene, PanelViewName, id, PressOperation);
    }

    public void TriggerOnMove(string id, Vector2 pos)
    {
        comp?.OnMove();
        OnMove?.Invoke(id, pos);
    }

    public void TriggerOnRelease(string id, Vector2 pos)
    {
        comp?.OnReleaseUp();
        OnRelease?.Invoke(id, pos);
    }

    public void TriggerOnCancel(string id, Vector2 pos)
    {
        comp?.OnCancel();
        OnCancel?.Invoke(id, pos);
    }

    public void TriggerOnOutSide(string id, Vector2 pos) => OnOutSide?.Invoke(id, pos);

    /// <summary>Sets the selection callback of a list or queue, which receives the entry index and tapped button id.</summary>
    /// <returns>The delegate for the list or queue to invoke.</returns>
    public BaseDelegate<int, string?> SetListOrQueueSelectedCallback(BaseDelegate<int, string?>? cb)
    {
        orgElementSelectedCallback = cb;
        return SelectElementCallback;
    }

    public void Set2DPos(Vector2 pos) => uiTriggerArea?.Set2DPos(pos);

    public void Active() => uiTriggerArea?.SetActive(true);

    public void DeActive() => uiTriggerArea?.SetActive(false);

    /// <summary>Unregisters the touch area and clears all callbacks.</summary>
    public void Destroy()
    {
        if (uiTriggerArea != null) InputManager.Instance.RemoveUITrigger(uiTriggerArea);
        uiTriggerArea = null;
        SetDelegate(null, null, null, null, null);
        orgElementSelectedCallback = null;
    }

    void SelectElementCallback(int index, string? id) => orgElementSelectedCallback?.Invoke(index, id);
}
