using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A virtualized list: any number of entries, displayed by a few reusable cells. An entry's position is computed from its index
/// and the scroll offset, so the cost of scrolling is independent of the list's length. Positions are local to the list's
/// object, which is the cells' parent. Scroll steps are in pixels, positive toward the end of the list.
/// </summary>
public sealed class DynamicListContainer
{
    readonly List<DListDataContent> dataContent = [];
    readonly Drag drag = new();
    readonly Inertia inertia = new();
    ListLayout layout = new(default, 0, 0, default, default, default, IsSideways: false, IsMiddle: false);
    DListArtContent[] artElementArray = [];
    BaseDelegate<int, string?>? clickCallback;
    EndOfListCallback? distanceToBottomCB;
    double scrolled;
    // isLoop is the script's setting; isLooping is true while the list can actually loop.
    bool isLoop, isLooping;

    /// <summary>True unless the list itself is hidden. Cells are shown only while this is true.</summary>
    public bool IsShowing { get; private set; }

    public int PannelOrder { get; private set; } // sic

    public int DataCount => dataContent.Count;

    /// <summary>The list's viewport, in screen space.</summary>
    internal Rect View { get; private set; }

    /// <summary>The list's own transform, which always has a Rect.</summary>
    internal Transform? ParentTrans { get; private set; }

    internal Vector2 MemberSize => layout.MemberSize;

    /// <summary>True while the list is actually visible, so that its cells accept touches.</summary>
    internal bool IsTouchable { get; private set; }

    double MaxScroll => DataCount == 0 ? 0 : Math.Max(0, layout.ScrollOffsetFor(DataCount - 1));

    /// <summary>Resets to an empty list, keeping the callbacks.</summary>
    internal void Init(ListLayout layout, Transform parent)
    {
        this.layout = layout;
        ParentTrans = parent;
        dataContent.Clear();
        scrolled = 0;
        isLoop = isLooping = false;
        drag.End();
        inertia.Stop();
        UpdateRect();
    }

    /// <summary>Creates the cells, each of which immediately requests its panel.</summary>
    /// <param name="compTypeName">The name of the cells' panel.</param>
    /// <param name="depth">The cells' touch priority.</param>
    public void SetContentStyle(string compTypeName, int depth, bool isShow, int panelOrder)
    {
        IsShowing = isShow;
        PannelOrder = panelOrder;
        artElementArray = new DListArtContent[layout.CellCount];
        for (var i = 0; i < artElementArray.Length; i++) artElementArray[i] = new DListArtContent(this, i, depth, compTypeName);
    }

    /// <summary>Applies only to entries added after this call.</summary>
    public void SetClickCallback(BaseDelegate<int, string?>? cb) => clickCallback = cb;

    public void AddSingleContentData(DDataUpdateReq[]? changeReqArray)
    {
        if (changeReqArray is not { Length: > 0 }) return;
        dataContent.Add(new DListDataContent(clickCallback));
        CheckLoop();
        ChangeDynamicContentData(DataCount - 1, changeReqArray);
        // The cell that shows this index may still be where a longer list has left it.
        if (artElementArray.Length > 0) artElementArray[(DataCount - 1) % artElementArray.Length].UpdatePosition();
    }

    public void ChangeDynamicContentData(int index, DDataUpdateReq[] changeReqArray)
    {
        if (GetData(index) is not { } entry) return;
        entry.DealContentUpdateRequest(changeReqArray);
        if (FindArtElementByID(index) is not { } cell) return;
        cell.IsInUsed = true;
        // In a centered list, adding an entry moves all the others.
        if (layout.IsMiddle) UpdateCells();
        cell.RefreshData();
    }

    /// <summary>Does not refresh the cells; they keep their old content until their next update.</summary>
    public void RemoveSingleContentData(int index)
    {
        if (GetData(index) == null) return;
        dataContent.RemoveAt(index);
        CheckLoop();
    }

    /// <summary>Keeps the scroll offset, so that a visible list can be refilled without jumping.</summary>
    public void ClearData()
    {
        dataContent.Clear();
        CheckLoop();
        foreach (var cell in artElementArray) cell.IsInUsed = false;
        distanceToBottomCB?.Rearm();
    }

    public DListDataContent? GetData(int index) => index >= 0 && index < DataCount ? dataContent[index] : null;

    public DListArtContent? FindArtElementByID(int index)
    {
        foreach (var cell in artElementArray)
        {
            if (cell.Index == index) return cell;
        }
        return null;
    }

    public UICompInstance? FindSubComp(string panelName, int index0) =>
        FindArtElementByID(index0) is { IsInUsed: true, UIPanel: { } panel } && panel.CustomId == panelName ? panel : null;

    /// <summary>Returns the first trigger that a script has registered for this element id in any cell.</summary>
    public ViewTrigger? FindTriggerWithSameID(string ID)
    {
        foreach (var cell in artElementArray)
        {
            if (cell.IsInUsed && cell.GetTrigger(ID) is { } trigger) return trigger;
        }
        return null;
    }

    /// <summary>Returns the current position for an index, whether or not the entry exists.</summary>
    public Vector2 GetPosByInList(int index) => layout.PositionOf(index, DataCount, scrolled);

    public void SetShow(bool toShow)
    {
        IsShowing = toShow;
        foreach (var cell in artElementArray)
        {
            cell.SetShow();
            cell.RefreshData();
        }
    }

    public void SetTriggerActive(bool toActive)
    {
        IsTouchable = toActive;
        foreach (var cell in artElementArray) cell.SetTriggerStatus();
    }

    public void ChangeEffectShow(bool isShow)
    {
        foreach (var cell in artElementArray) cell.UIPanel?.ChangeEffectShow(isShow);
    }

    public void SetDListArtContentDepth(int value)
    {
        foreach (var cell in artElementArray) cell.SetDepth(value);
    }

    public void UpdateElementTrigger()
    {
        foreach (var cell in artElementArray) cell.UpdateElementTrigger();
    }

    /// <summary>Returns the cells' panels to their pool.</summary>
    public void OnRecycle()
    {
        foreach (var cell in artElementArray) cell.Recycle();
        artElementArray = [];
    }

    public void SelectedCallback(int index, string? selectedElementID) => GetData(index)?.Selected(index, selectedElementID);

    /// <summary>Called every frame.</summary>
    public void Update()
    {
        UpdateRect();
        if (inertia.IsActive) inertia.Advance(UpdateAllPos(inertia.NextStep));
        // The list was refilled with fewer entries.
        if (!isLooping && DataCount > 0 && scrolled > MaxScroll) UpdateAllPos(MaxScroll - scrolled);
    }

    /// <param name="delta">The pointer position, not an offset.</param>
    public void StartMoveContent(Vector2 delta) => drag.Start(delta);

    /// <inheritdoc cref="StartMoveContent"/>
    public void MoveContent(Vector2 delta) => UpdateAllPos(drag.Follow(delta, layout.IsSideways));

    /// <summary>The list keeps scrolling by inertia, starting at the speed of the last step.</summary>
    /// <inheritdoc cref="StartMoveContent"/>
    public void EndMoveContent(Vector2 delta)
    {
        if (!drag.IsActive) return;
        inertia.Start(UpdateAllPos(drag.Follow(delta, layout.IsSideways)));
        drag.End();
    }

    /// <summary>Makes the list wrap around from the last entry to the first. Vertical lists only.</summary>
    public void SetLoop(bool value)
    {
        isLoop = value;
        CheckLoop();
    }

    /// <summary>Scrolls back to the start.</summary>
    public void ResetPosAsNew()
    {
        inertia.Stop();
        UpdateAllPos(-scrolled);
    }

    public void SetPosToButtom() => SetPosToIndex(DataCount - 1); // sic

    /// <summary>Scrolls so that the entry is aligned with the end of the viewport.</summary>
    public void SetPosToIndex(int index1) => UpdateAllPos(layout.ScrollOffsetFor(index1) - scrolled);

    /// <summary>Scrolls the minimum distance that makes the entry fully visible.</summary>
    public void MoveElementInside(int index) => UpdateAllPos(layout.StepTo(layout.OffsetOf(index) - scrolled));

    /// <param name="cbDistance">Distance from the end, in pixels, at which the callback fires, once per approach.</param>
    /// <param name="cbFunc">Receives the remaining distance in pixels.</param>
    public void RegistDistanceToBottomCB(float cbDistance, BaseDelegate<float>? cbFunc) =>
        distanceToBottomCB = cbFunc == null ? null : new EndOfListCallback(cbDistance, cbFunc);

    /// <summary>In pixels; negative if the content is shorter than the viewport.</summary>
    public float GetCurrentDistanceToBottom() => (float)(layout.ScrollOffsetFor(DataCount - 1) - scrolled);

    /// <summary>Returns the index of the entry displayed at a slot.</summary>
    internal int IndexAt(int slot) => isLooping ? (slot % DataCount + DataCount) % DataCount : slot;

    /// <summary>Returns a cell's new slot: moved by whole rings if it is out of range and that slot has an entry.</summary>
    internal int FindSlot(int slot)
    {
        var target = slot - (layout.RingsBeyond(layout.OffsetOf(slot) - scrolled) * layout.CellCount);
        return isLooping || (target >= 0 && target < DataCount) ? target : slot;
    }

    /// <summary>Scrolls by the step, clamped to the ends, and returns the distance actually scrolled.</summary>
    double UpdateAllPos(double step)
    {
        step = GetBoundClampEdge(step);
        if (step == 0) return 0;
        scrolled += step;
        UpdateCells();
        distanceToBottomCB?.CheckBottomCallback(step, GetCurrentDistanceToBottom(), layout.ScrollOffsetFor(DataCount - 1));
        return step;
    }

    double GetBoundClampEdge(double step)
    {
        if (layout.IsMiddle || DataCount == 0) return 0;
        if (isLooping) return step;
        return step > 0 ? Math.Min(step, Math.Max(0, MaxScroll - scrolled)) : Math.Max(step, -scrolled);
    }

    /// <summary>Looping is disabled with fewer entries than cells, because an entry would appear twice.</summary>
    void CheckLoop()
    {
        var wasLooping = isLooping;
        isLooping = isLoop && layout is { IsSideways: false, IsMiddle: false, CellCount: > 0 } && DataCount >= layout.CellCount;
        if (!isLooping && !wasLooping) return;
        if (!isLooping)
        {
            scrolled = 0;
            for (var i = 0; i < artElementArray.Length; i++) artElementArray[i].Slot = i;
        }
        UpdateCells();
    }

    /// <summary>Updates the viewport and layout if the list has moved or been resized.</summary>
    void UpdateRect()
    {
        var node = ParentTrans!.Rect!;
        if (View != node.WorldArea)
        {
            View = node.WorldArea;
            foreach (var cell in artElementArray) cell.UIPanel?.PanelArea = View;
        }
        if (layout.Area == node.Area) return;
        layout = layout with { Area = node.Area };
        UpdateCells();
    }

    void UpdateCells()
    {
        foreach (var cell in artElementArray) cell.UpdatePosition();
    }
}
