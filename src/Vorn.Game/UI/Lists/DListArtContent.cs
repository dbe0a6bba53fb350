using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A reusable list cell: a child panel of the list, positioned at its entry's slot. Once it has scrolled far enough out of
/// view, it jumps by a multiple of the cell count (one "ring") to display another entry.
/// </summary>
public sealed class DListArtContent
{
    /// <summary>The maximum duration of a tap, in seconds.</summary>
    const float TapTime = 0.5f;

    readonly DynamicListContainer container;
    readonly string triggerID;
    int depth, shownIndex;
    bool isInUse = true, isShowing;
    CellContent? shown;
    CellTouch? touch;

    internal DListArtContent(DynamicListContainer container, int slot, int depth, string compName)
    {
        this.container = container;
        this.depth = depth;
        Slot = slot;
        shownIndex = slot;
        triggerID = string.Create(CultureInfo.InvariantCulture, $"{compName}{slot}");
        // For a pooled panel, OnLoadFinish is called synchronously.
        UIPanel = UICompInstanceManager.Instance.RequestRes(compName, OnLoadFinish, needSelfCanvas: false, slot);
        SetShow();
    }

    /// <summary>The index of the displayed entry.</summary>
    public int Index => container.IndexAt(Slot);

    /// <summary>The panel may still be loading.</summary>
    public UICompInstance? UIPanel { get; private set; }

    /// <summary>True while the cell is bound to an entry.</summary>
    public bool IsInUsed
    {
        get => isInUse;
        set
        {
            isInUse = value;
            SetShow();
        }
    }

    /// <summary>The cell's position, counted in entries. In a looping list it may be outside the index range.</summary>
    internal int Slot { get; set; }

    /// <summary>Showing a panel makes all its elements visible, so call <see cref="RefreshData"/> afterwards.</summary>
    public void SetShow()
    {
        var toShow = isInUse && container.IsShowing;
        if (toShow != isShowing)
        {
            isShowing = toShow;
            if (toShow) UIPanel?.Show();
            else UIPanel?.Hide();
        }
        SetTriggerStatus();
    }

    public void SetTriggerStatus() => touch?.SetActive(isShowing && container.IsTouchable);

    public void SetDepth(int value)
    {
        depth = value;
        AddTrigger();
    }

    /// <summary>Moves the cell to its entry's position, or rebinds it to an entry that has scrolled into view.</summary>
    public void UpdatePosition()
    {
        Slot = container.FindSlot(Slot);
        if (Index != shownIndex)
        {
            shownIndex = Index;
            IsInUsed = container.GetData(Index) != null;
            RefreshData();
        }
        UIPanel?.SetLocalPosition(container.GetPosByInList(Slot));
    }

    /// <summary>Reapplies all of the entry's values to the panel.</summary>
    public void RefreshData()
    {
        if (UIPanel is not { IsLoaded: true } panel || container.GetData(Index) is not { } entry) return;
        entry.Content.Replace(shown, panel);
        shown = entry.Content;
    }

    public void UpdateElementTrigger() => touch?.UpdateButtons();

    public ViewTrigger? GetTrigger(string id) => UIPanel?.FindViewTriggerWithCompID(id);

    /// <summary>Returns the panel to its pool. The cell must not be used afterwards.</summary>
    public void Recycle()
    {
        touch?.Destroy();
        UICompInstanceManager.Instance.Recycle(UIPanel);
        touch = null;
        UIPanel = null;
    }

    void OnLoadFinish(string name, UICompInstance compInstance, int? asElemIndex)
    {
        UIPanel = compInstance;
        compInstance.SetParent(container.ParentTrans);
        compInstance.SetCanvasSortingOrder(container.PannelOrder);
        compInstance.PanelArea = container.View;
        touch = new CellTouch(compInstance, triggerID, container.MemberSize, () => container.View, OnTap)
        {
            MaxTapDuration = TapTime,
            Cancelled = RefreshData,
        };
        SetShow();
        RefreshData();
        UpdatePosition();
        AddTrigger();
    }

    void AddTrigger()
    {
        touch?.AddTrigger(depth);
        SetTriggerStatus();
    }

    void OnTap(string? button) => container.SelectedCallback(Index, button);
}
