using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A cell of a list's ring: a panel below the list that shows one entry after the other. It lies at the slot of its entry, and
/// when it has gone far enough out of view, it takes another one, whole rings away.
/// </summary>
public sealed class DListArtContent
{
    /// <summary>Seconds that a tap may last.</summary>
    const float TapTime = 0.5f;

    readonly DynamicListContainer container;
    readonly string triggerID;
    int depth, shownIndex;
    bool isInUsed = true, isShowing;
    CellTouch? touch;

    internal DListArtContent(DynamicListContainer container, int slot, int depth, string compname)
    {
        (this.container, this.depth, Slot, shownIndex) = (container, depth, slot, slot);
        triggerID = string.Create(CultureInfo.InvariantCulture, $"{compname}{slot}");
        // A panel from the pool comes to OnLoadFinish before this returns.
        UIPanel = UICompInstanceManager.Instance.RequestRes(compname, OnLoadFinish, needSelfCanvas: false, slot);
        SetShow();
    }

    /// <summary>Of the entry that it shows.</summary>
    public int Index => container.IndexAt(Slot);

    /// <summary>It may still be loading.</summary>
    public UICompInstance? UIPanel { get; private set; }

    /// <summary>It serves an entry.</summary>
    public bool IsInUsed
    {
        get => isInUsed;
        set
        {
            isInUsed = value;
            SetShow();
        }
    }

    /// <summary>Where it lies, counted on from the first entry; in a list that goes round, also beyond the last one.</summary>
    internal int Slot { get; set; }

    /// <summary>A panel that comes out shows all its elements, so <see cref="RefreshData"/> has to follow.</summary>
    public void SetShow()
    {
        var toShow = isInUsed && container.IsShowing;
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

    /// <summary>Brings it to where its entry is now, or to another entry that has come into view.</summary>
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

    /// <summary>Shows all of its entry.</summary>
    public void RefreshData()
    {
        if (UIPanel is not { IsLoaded: true } panel || container.GetData(Index) is not { } entry) return;
        entry.Content.Show(panel, all: true);
        touch?.UpdateButtons();
    }

    public void UpdateElementTrigger() => touch?.UpdateButtons();

    public ViewTrigger? GetTrigger(string id) => UIPanel?.FindViewTriggerWithCompID(id);

    /// <summary>Gives its panel back. The cell is of no more use.</summary>
    public void Recycle()
    {
        touch?.Destroy();
        UICompInstanceManager.Instance.Recycle(UIPanel);
        (touch, UIPanel) = (null, null);
    }

    void OnLoadFinish(string name, UICompInstance compInstance, int? asElemIndex)
    {
        UIPanel = compInstance;
        compInstance.SetParent(container.ParentTrans);
        compInstance.SetCanvasSortingOrder(container.PannelOrder);
        compInstance.PanelArea = container.View;
        touch = new CellTouch(compInstance, triggerID, container.MemberSize, () => container.View, OnTap)
        {
            Longest = TapTime,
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
