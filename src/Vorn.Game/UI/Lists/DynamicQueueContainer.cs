using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The entries of a queue, each of a kind with its own length, and the cells of those in view or not far from it. Places are in
/// the space of the queue's object, which takes its cells along.
/// </summary>
public sealed partial class DynamicQueueContainer
{
    /// <summary>Asks for another kind of cell.</summary>
    const int ChangeElementType = 8;

    readonly QueueLayout layout = new();
    readonly List<DQueueDataContent> dataList = [];
    // Those with a cell, in no order.
    readonly List<DQueueDataContent> shownList = [];
    readonly TypeAndSize[] typeAndStyleArray;
    readonly DQueueArtContainer[] compInstanceContainerArray;
    readonly bool isSideways;
    BaseDelegate<int, string?>? selectCallback;
    Rect lastArea, lastView;
    bool isHidden, isSizeChanged = true;

    /// <param name="parent">The queue's own, which has a rectangle.</param>
    internal DynamicQueueContainer(Transform parent, bool isSideways, TypeAndSize[] typeAndStyleArray, int pannelOrder)
    {
        (ParentTrans, PannelOrder, this.isSideways) = (parent, pannelOrder, isSideways);
        this.typeAndStyleArray = typeAndStyleArray;
        compInstanceContainerArray = [.. typeAndStyleArray.Select(type => new DQueueArtContainer(this, type))];
    }

    public int PannelOrder { get; } // sic

    /// <summary>The part of the screen that the queue takes.</summary>
    internal Rect View => ParentTrans.Rect!.WorldArea;

    internal Transform ParentTrans { get; }

    /// <summary>The touch level of the cells that are made from now on; 0 for none that takes touches.</summary>
    internal int Depth { get; private set; }

    /// <summary>The queue is really seen, so its cells take touches.</summary>
    internal bool IsTouchable { get; private set; }

    Rect Area => ParentTrans.Rect!.Area;

    double ViewLength => isSideways ? Area.Width : Area.Height;

    /// <param name="callback">Is for the entries that are added from now on.</param>
    public void SetClickCallback(int depth, BaseDelegate<int, string?> callback) => (Depth, selectCallback) = (depth, callback);

    /// <param name="index">Of the entry before which it comes; -1 for the end.</param>
    public void EnqueueContentData(int typeIndex, DDataUpdateReq[]? changeReqArray, int index)
    {
        if (typeIndex < 0 || typeIndex >= typeAndStyleArray.Length) return;
        if (index == -1) index = dataList.Count;
        dataList.Insert(index, new DQueueDataContent(typeIndex, selectCallback));
        layout.Insert(index, LengthOf(typeIndex));
        ReflashDataFromIndex(index);
        ChangeContentData(index, changeReqArray);
        if (index < dataList.Count - 1 || IsInWindow(index)) UpdateShowAndHide();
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

    /// <summary>The first that a script has registered for this element in a cell.</summary>
    public ViewTrigger? FindTriggerWithSameID(string id) => shownList.OrderBy(static entry => entry.Index)
        .Select(entry => entry.artContent!.FindTriggerWithID(id)).FirstOrDefault(static trigger => trigger != null);

    public UICompInstance? FindSubComp(string id, int order) =>
        Find(order)?.artContent?.UIPnl is { } panel && panel.CustomId == id ? panel : null;

    /// <summary>The middle of an entry as it stands now.</summary>
    public Vector2 GetPosByIndex(int index) => GetPosByIndex(index, applyMovePos: true);

    /// <param name="applyMovePos">False for where it stands while nothing is scrolled.</param>
    public Vector2 GetPosByIndex(int index, bool applyMovePos)
    {
        var place = (float)((Find(index) == null ? 0 : layout.MiddleOf(index)) - (applyMovePos ? scrolled : 0));
        var area = Area;
        return isSideways ? area.Center with { X = area.X + place } : area.Center with { Y = area.Top - place };
    }

    public void OnShow()
    {
        isHidden = false;
        UpdateShowAndHide();
    }

    /// <summary>Takes all cells back, and gives none until it is shown again.</summary>
    public void OnHide()
    {
        isHidden = true;
        RecycleAll();
    }

    /// <summary>Gives the cells' panels back.</summary>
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

    /// <summary>A kind that the queue doesn't know has no cells, and no length.</summary>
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

    /// <summary>Entries have a cell from half a view before to half a view behind what is seen.</summary>
    (int From, int To) Window() =>
        (layout.FirstBeyond(scrolled - (ViewLength / 2)), layout.FirstBeyond(scrolled + (ViewLength * 1.5)));

    bool IsInWindow(int index) => Window() is var (from, to) && index >= from && index < to;

    void UpdateShowAndHide()
    {
        if (isHidden) return;
        var (from, to) = Window();
        for (var i = shownList.Count - 1; i >= 0; i--)
        {
            var entry = shownList[i];
            // One that is still loading would only be asked for again.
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
