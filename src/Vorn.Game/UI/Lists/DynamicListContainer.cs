using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A virtualized list: any number of entries, displayed by a few reusable cells. An entry's position is computed from its index
/// and the scroll offset, so the cost of scrolling is independent of the list's length. Positions are local to the list's
/// object, which is the cells' parent.
/// </summary>
public sealed partial class DynamicListContainer
{
    readonly List<DListDataContent> dataContent = [];
    ListLayout layout = new(default, 0, 0, default, default, default, IsSideways: false, IsMiddle: false);
    DListArtContent[] artElementArray = [];
    BaseDelegate<int, string?>? clickCallback;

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

    /// <summary>Resets to an empty list, keeping the callbacks.</summary>
    internal void Init(ListLayout layout, Transform parent)
    {
        (this.layout, ParentTrans) = (layout, parent);
        dataContent.Clear();
        scrolled = releaseSpeed = 0;
        isLoop = isLooping = false;
        drag.End();
        UpdateRect();
    }

    /// <summary>Creates the cells, each of which immediately requests its panel.</summary>
    /// <param name="compTypeName">The name of the cells' panel.</param>
    /// <param name="depth">The cells' touch priority.</param>
    public void SetContentStyle(string compTypeName, int depth, bool isShow, int pannelOrder)
    {
        (IsShowing, PannelOrder) = (isShow, pannelOrder);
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
        distanceToBottomEnable = true;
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

    public void ChangeEffectShow(bool ishow)
    {
        foreach (var cell in artElementArray) cell.UIPanel?.ChangeEffectShow(ishow);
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
