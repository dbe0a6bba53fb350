using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A virtualized list whose entries have different cell types and lengths. Only entries in or near the viewport have a cell.
/// Positions are local to the queue's object, which is the cells' parent.
/// </summary>
public sealed partial class DynamicQueueContainer
{
    /// <summary>The operation type that changes an entry's cell type.</summary>
    const int ChangeElementType = 8;

    readonly QueueLayout layout = new();
    readonly List<DQueueDataContent> dataList = [];
    // The entries that have a cell, unordered.
    readonly List<DQueueDataContent> shownList = [];
    readonly TypeAndSize[] typeAndStyleArray;
    readonly DQueueArtContainer[] compInstanceContainerArray;
    readonly bool isSideways;
    BaseDelegate<int, string?>? selectCallback;
    Rect lastArea, lastView;
    bool isHidden, isSizeChanged = true;

    /// <param name="parent">The queue's own transform, which must have a Rect.</param>
    internal DynamicQueueContainer(Transform parent, bool isSideways, TypeAndSize[] typeAndStyleArray, int pannelOrder)
    {
        (ParentTrans, PannelOrder, this.isSideways) = (parent, pannelOrder, isSideways);
        this.typeAndStyleArray = typeAndStyleArray;
        compInstanceContainerArray = [.. typeAndStyleArray.Select(type => new DQueueArtContainer(this, type))];
    }

    public int PannelOrder { get; } // sic

    /// <summary>The queue's viewport, in screen space.</summary>
    internal Rect View => ParentTrans.Rect!.WorldArea;

    internal Transform ParentTrans { get; }

    /// <summary>The touch priority of newly created cells; 0 creates cells that ignore touches.</summary>
    internal int Depth { get; private set; }

    /// <summary>True while the queue is actually visible, so that its cells accept touches.</summary>
    internal bool IsTouchable { get; private set; }

    Rect Area => ParentTrans.Rect!.Area;

    double ViewLength => isSideways ? Area.Width : Area.Height;

    /// <param name="callback">Applies only to entries added after this call.</param>
    public void SetClickCallback(int depth, BaseDelegate<int, string?> callback) => (Depth, selectCallback) = (depth, callback);

    /// <param name="index">The index to insert at; -1 appends.</param>
    public void EnqueueContentData(int typeIndex, DDataUpdateReq[]? changeReqArray, int index)
    {
        if (typeIndex < 0 || typeIndex >= typeAndStyleArray.Length) return;
        if (index == -1) index = dataList.Count;
        dataList.Insert(index, new DQueueDataContent(typeIndex, selectCallback));
        layout.Insert(index, LengthOf(typeIndex));
        ReflashDataFromIndex(index);
        ChangeContentData(index, changeReqArray);
        if (index < dataList.Count - 1 || IsInCellRange(index)) UpdateShowAndHide();
    }

    public void ChangeContentData(int index, DDataUpdateReq[]? changeReqArray)
    {
        if (Find(index) is not { } entry || changeReqArray == null) return;
        foreach (ref readonly var request in changeReqArray.AsSpan())
        {
            if (request.opertateType == ChangeElementType) ChangeArtStyle(entry, request.intValue);
            else entry.Content.DealContentUpdateRequest(request);
        }
        if (entry.artContent == null) return;
        entry.artContent.ApplyDataToArt(all: false);
        isSizeChanged = true;
    }

    public void RemoveContentData(int index)
    {
        if (Find(index) is not { } entry) return;
        Recycle(entry);
        dataList.RemoveAt(index);
        layout.RemoveAt(index);
        ReflashDataFromIndex(index);
        UpdateShowAndHide();
    }

    public void ClearQueueData()
    {
        RecycleAll();
        dataList.Clear();
        layout.Clear();
        scrolled = 0;
    }

    /// <summary>Returns the first trigger that a script has registered for this element id in any cell.</summary>
    public ViewTrigger? FindTriggerWithSameID(string id) => shownList.OrderBy(static entry => entry.Index)
        .Select(entry => entry.artContent!.FindTriggerWithID(id)).FirstOrDefault(static trigger => trigger != null);

    public UICompInstance? FindSubComp(string id, int order) =>
        Find(order)?.artContent?.UIPnl is { } panel && panel.CustomId == id ? panel : null;

    /// <summary>Returns the current position of an entry's center.</summary>
    public Vector2 GetPosByIndex(int index) => GetPosByIndex(index, applyMovePos: true);

    /// <param name="applyMovePos">False ignores the scroll offset.</param>
    public Vector2 GetPosByIndex(int index, bool applyMovePos)
    {
        var offset = (float)((Find(index) == null ? 0 : layout.CenterOf(index)) - (applyMovePos ? scrolled : 0));
        var area = Area;
        return isSideways ? area.Center with { X = area.X + offset } : area.Center with { Y = area.Top - offset };
    }

    public void OnShow()
    {
        isHidden = false;
        UpdateShowAndHide();
    }

    /// <summary>Recycles all cells. No cells are assigned until the queue is shown again.</summary>
    public void OnHide()
    {
        isHidden = true;
        RecycleAll();
    }

    /// <summary>Returns the cells' panels to their pool.</summary>
    public void OnRecycle()
    {
        ClearQueueData();
        foreach (var pool in compInstanceContainerArray) pool.OnDestroy();
    }

    public void SelectedCallback(int index, string? selectedElementID) => Find(index)?.Selected(index, selectedElementID);

    internal void SetTriggerActive(bool active)
    {
        IsTouchable = active;
        foreach (var entry in shownList) entry.artContent!.SetTriggerStatus();
    }

    DQueueDataContent? Find(int index) => index >= 0 && index < dataList.Count ? dataList[index] : null;

    float LengthOf(int typeIndex)
    {
        if (typeIndex < 0 || typeIndex >= typeAndStyleArray.Length) return 0;
        var size = typeAndStyleArray[typeIndex].size;
        return isSideways ? size.X : size.Y;
    }

    /// <summary>An entry with an unknown type gets no cell and has length 0.</summary>
    void ChangeArtStyle(DQueueDataContent entry, int typeIndex)
    {
        if (typeIndex == entry.TypeIndex) return;
        Recycle(entry);
        entry.TypeIndex = typeIndex;
        layout.Change(entry.Index, LengthOf(typeIndex));
        UpdateShowAndHide();
    }

    void ReflashDataFromIndex(int index)
    {
        for (; index < dataList.Count; index++) dataList[index].Index = index;
    }

    /// <summary>The range of entries that get a cell: the viewport plus half a viewport on each side. To is exclusive.</summary>
    (int From, int To) CellRange() =>
        (layout.FirstBeyond(scrolled - (ViewLength / 2)), layout.FirstBeyond(scrolled + (ViewLength * 1.5)));

    bool IsInCellRange(int index) => CellRange() is var (from, to) && index >= from && index < to;

    void UpdateShowAndHide()
    {
        if (isHidden) return;
        var (from, to) = CellRange();
        for (var i = shownList.Count - 1; i >= 0; i--)
        {
            var entry = shownList[i];
            // Keep a cell that is still loading: recycling it would only cause another request.
            if ((entry.Index < from || entry.Index >= to) && entry.artContent!.IsReady) Recycle(entry);
        }
        for (var i = from; i < to; i++) Show(dataList[i]);
        foreach (var entry in shownList) entry.artContent!.SetGOPos(GetPosByIndex(entry.Index));
    }

    void Show(DQueueDataContent entry)
    {
        if (entry.artContent != null || entry.TypeIndex < 0 || entry.TypeIndex >= typeAndStyleArray.Length) return;
        entry.artContent = compInstanceContainerArray[entry.TypeIndex].GetArtContent();
        shownList.Add(entry);
        entry.artContent.Show(entry);
        isSizeChanged = true;
    }

    void Recycle(DQueueDataContent entry)
    {
        if (entry.artContent == null) return;
        compInstanceContainerArray[entry.TypeIndex].Recycle(entry.artContent);
        entry.artContent = null;
        shownList.Remove(entry);
    }

    void RecycleAll()
    {
        while (shownList.Count > 0) Recycle(shownList[^1]);
    }
}
