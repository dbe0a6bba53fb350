using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>A reusable queue cell: a child panel of the queue that displays one entry at a time.</summary>
public sealed class DQueueArtContent
{
    /// <summary>The maximum duration of a tap, in seconds.</summary>
    const float TapTime = 0.3f;

    readonly DynamicQueueContainer container;
    readonly Vector2 memberSize;
    readonly string triggerID;
    readonly int depth;
    DQueueDataContent? entry;
    CellContent? shown;
    CellTouch? touch;

    /// <param name="number">Unique among the cells of this type.</param>
    internal DQueueArtContent(DynamicQueueContainer container, TypeAndSize type, int number)
    {
        this.container = container;
        memberSize = type.size;
        depth = container.Depth;
        triggerID = string.Create(CultureInfo.InvariantCulture, $"{type.grouptype}{number}");
        UIPnl = UICompInstanceManager.Instance.RequestRes(type.grouptype, LoadFinish, needSelfCanvas: false, number);
    }

    /// <summary>The panel may still be loading.</summary>
    public UICompInstance? UIPnl { get; private set; }

    public bool IsReady => UIPnl is { IsLoaded: true };

    internal void Show(DQueueDataContent entry)
    {
        this.entry = entry;
        UIPnl?.PanelArea = container.View;
        UIPnl?.Show();
        ReplaceContent();
        SetTriggerStatus();
    }

    public void Hide()
    {
        entry = null;
        UIPnl?.Hide();
        SetTriggerStatus();
    }

    /// <summary>Applies the entry's changed values. A panel that is still loading gets them once it has loaded.</summary>
    public void ApplyDataToArt()
    {
        if (IsReady) entry?.Content.Show(UIPnl!, all: false);
    }

    public void SetTriggerStatus() => touch?.SetActive(entry != null && container.IsTouchable);

    public void SetGOPos(Vector2 pos) => UIPnl?.SetLocalPosition(pos);

    public ViewTrigger? FindTriggerWithID(string id) => UIPnl?.FindViewTriggerWithCompID(id);

    /// <summary>Returns the panel to its pool. The cell must not be used afterwards.</summary>
    public void Destroy()
    {
        touch?.Destroy();
        UICompInstanceManager.Instance.Recycle(UIPnl);
        touch = null;
        UIPnl = null;
        entry = null;
    }

    void LoadFinish(string compName, UICompInstance uiCompInstance, int? asElemIndex)
    {
        UIPnl = uiCompInstance;
        uiCompInstance.SetParent(container.ParentTrans);
        uiCompInstance.SetCanvasSortingOrder(container.PannelOrder);
        if (depth > 0) AddTouch(uiCompInstance);
        if (entry == null) return;
        ReplaceContent();
        SetGOPos(container.GetPosByIndex(entry.Index));
    }

    void ReplaceContent()
    {
        if (!IsReady || entry == null) return;
        entry.Content.Replace(shown, UIPnl!);
        shown = entry.Content;
    }

    void AddTouch(UICompInstance panel)
    {
        touch = new CellTouch(panel, triggerID, memberSize, () => container.View, OnTap) { MaxTapDuration = TapTime };
        touch.AddTrigger(depth);
        SetTriggerStatus();
    }

    void OnTap(string? button)
    {
        if (entry != null) container.SelectedCallback(entry.Index, button);
    }
}
