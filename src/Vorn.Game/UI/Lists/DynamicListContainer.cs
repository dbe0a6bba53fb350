using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The entries of a list, any number of them, and the few cells that show them. An entry has no place of its own: where it
/// stands follows from its number and from how far the list is scrolled. So a step costs the same whatever the list's length.
/// Places are in the space of the list's object, which takes its cells along.
/// </summary>
public sealed partial class DynamicListContainer
{
    readonly List<DListDataContent> dataContent = [];
    ListLayout layout = new(default, 0, 0, default, default, default, IsSideways: false, IsMiddle: false);
    DListArtContent[] artElementArray = [];
    BaseDelegate<int, string?>? clickCallback;

    /// <summary>The list isn't hidden itself, so its cells come out.</summary>
    public bool IsShowing { get; private set; }

    public int PannelOrder { get; private set; } // sic

    public int DataCount => dataContent.Count;

    /// <summary>The part of the screen that the list takes.</summary>
    internal Rect View { get; private set; }

    /// <summary>The list's own, which has a rectangle.</summary>
    internal Transform? ParentTrans { get; private set; }

    internal Vector2 MemberSize => layout.MemberSize;

    /// <summary>The list is really seen, so its cells take touches.</summary>
    internal bool IsTouchable { get; private set; }

    /// <summary>Makes it an empty list, with the callbacks that it has.</summary>
    internal void Init(ListLayout layout, Transform parent)
    {
        (this.layout, ParentTrans) = (layout, parent);
        dataContent.Clear();
        scrolled = releaseSpeed = 0;
        isLoop = goesRound = false;
        drag.End();
        UpdateRect();
    }

    /// <summary>Makes the ring of cells. Each asks for its panel now.</summary>
    /// <param name="compTypeName">The cells' panel.</param>
    /// <param name="depth">The cells' touch level.</param>
    public void SetContentStyle(string compTypeName, int depth, bool isShow, int pannelOrder)
    {
        (IsShowing, PannelOrder) = (isShow, pannelOrder);
        artElementArray = new DListArtContent[layout.CellCount];
        for (var i = 0; i < artElementArray.Length; i++) artElementArray[i] = new DListArtContent(this, i, depth, compTypeName);
    }

    /// <summary>Is for the entries that are added from now on.</summary>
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
        // Each entry that comes to a list in the middle moves the others.
        if (layout.IsMiddle) UpdateCells();
        cell.RefreshData();
    }

    /// <summary>The cells go on showing what they show until they get something else.</summary>
    public void RemoveSingleContentData(int index)
    {
        if (GetData(index) == null) return;
        dataContent.RemoveAt(index);
        CheckLoop();
    }

    /// <summary>Stays where it is scrolled to, so that it can be filled anew under the player's eyes.</summary>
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

    /// <summary>The first that a script has registered for this element in a cell.</summary>
    public ViewTrigger? FindTriggerWithSameID(string ID)
    {
        foreach (var cell in artElementArray)
        {
            if (cell.IsInUsed && cell.GetTrigger(ID) is { } trigger) return trigger;
        }
        return null;
    }

    /// <summary>Where an entry stands now, or would stand.</summary>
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

    /// <summary>Gives the cells' panels back.</summary>
    public void OnRecycle()
    {
        foreach (var cell in artElementArray) cell.Recycle();
        artElementArray = [];
    }

    public void SelectedCallback(int index, string? selectedElementID) => GetData(index)?.Selected(index, selectedElementID);

    /// <summary>The list may have moved or got another size.</summary>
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
