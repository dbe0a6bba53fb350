using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A virtualized list whose entries have different cell types and lengths. Only entries in or near the viewport have a cell.
/// Positions are local to the queue's object, which is the cells' parent. Scroll steps are in pixels, positive toward the newest
/// entry.
/// </summary>
public sealed class DynamicQueueContainer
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
    readonly Drag drag = new();
    readonly Inertia inertia = new();
    readonly ScrollTween tween = new();
    BaseDelegate<int, string?>? selectCallback;
    BaseDelegate? slidToBottomCallback;
    Rect lastArea, lastView;
    double scrolled;
    bool slidToBottomCallbackEnable, isHidden, isSizeChanged = true;

    /// <param name="parent">The queue's own transform, which must have a Rect.</param>
    internal DynamicQueueContainer(Transform parent, bool isSideways, TypeAndSize[] typeAndStyleArray, int panelOrder)
    {
        ParentTrans = parent;
        PannelOrder = panelOrder;
        this.isSideways = isSideways;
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

    /// <summary>The scroll offset that aligns the newest entry with the viewport's end; negative in a short queue.</summary>
    double MaxScroll => layout.Length - ViewLength;

    /// <param name="callback">Applies only to entries added after this call.</param>
    public void SetClickCallback(int depth, BaseDelegate<int, string?> callback)
    {
        Depth = depth;
        selectCallback = callback;
    }

    /// <param name="index">The index to insert at; -1 appends.</param>
    public void EnqueueContentData(int typeIndex, DDataUpdateReq[]? changeReqArray, int index)
    {
        if (!IsKnownType(typeIndex)) return;
        if (index == -1) index = dataList.Count;
        dataList.Insert(index, new DQueueDataContent(typeIndex, selectCallback));
        layout.Insert(index, LengthOf(typeIndex));
        RefreshDataFromIndex(index);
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
        entry.artContent.ApplyDataToArt();
        isSizeChanged = true;
    }

    public void RemoveContentData(int index)
    {
        if (Find(index) is not { } entry) return;
        Recycle(entry);
        dataList.RemoveAt(index);
        layout.RemoveAt(index);
        RefreshDataFromIndex(index);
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

    /// <summary>Called every frame.</summary>
    public void Update()
    {
        UpdateTweenPos();
        if (!inertia.IsActive) return;
        var step = inertia.NextStep;
        inertia.Advance(step);
        UpdateAllPos(step);
    }

    /// <summary>Called late in every frame to apply that frame's layout changes.</summary>
    public void DoWhenSizeChange()
    {
        UpdateRect();
        if (!isSizeChanged) return;
        scrolled = ClampToEnd(scrolled);
        UpdateShowAndHide();
        isSizeChanged = false;
    }

    /// <param name="pos">The pointer position.</param>
    public void StartMoveContent(Vector2 pos)
    {
        drag.Start(pos);
        tween.Stop();
    }

    /// <inheritdoc cref="StartMoveContent"/>
    public void MoveContent(Vector2 pos) => UpdateAllPos(drag.Follow(pos, isSideways));

    /// <summary>The queue keeps scrolling by inertia, starting at the speed of the last step.</summary>
    /// <inheritdoc cref="StartMoveContent"/>
    public void EndMoveContent(Vector2 pos)
    {
        if (drag.IsActive) inertia.Start(drag.Follow(pos, isSideways));
        drag.End();
        slidToBottomCallbackEnable = true;
    }

    /// <summary>Scrolls the entry to the start of the viewport, or as close as the scroll range allows.</summary>
    public void AttachIndexToTop(int index) => UpdateAllPos((Find(index) == null ? 0 : layout.StartOf(index)) - scrolled);

    /// <summary>Scrolls to the newest entry.</summary>
    /// <param name="isTween">Animates the scroll.</param>
    public void SetLastestToBottom(bool isTween)
    {
        var end = Math.Max(scrolled, ClampToEnd(double.MaxValue));
        if (isTween)
        {
            tween.Start(scrolled, end);
            return;
        }
        scrolled = end;
        UpdateShowAndHide();
    }

    /// <summary>Closes any gap after the newest entry, late in this frame.</summary>
    public void MoveToBottom() => isSizeChanged |= dataList.Count > 0;

    /// <summary>True if the queue is scrolled to its end.</summary>
    public bool IsOnBottom() => MaxScroll <= scrolled;

    /// <summary>Pixels left to scroll; negative if there is a gap after the newest entry. Negated when horizontal.</summary>
    public float GetToBottomDis()
    {
        if (dataList.Count == 0) return 0;
        var left = (float)(MaxScroll - scrolled);
        return isSideways ? -left : left;
    }

    /// <param name="callback">Called once per drag when the user drags past the end.</param>
    public void SetSliderToBottomCallback(BaseDelegate callback)
    {
        slidToBottomCallback = callback;
        slidToBottomCallbackEnable = true;
    }

    internal void SetTriggerActive(bool active)
    {
        IsTouchable = active;
        foreach (var entry in shownList) entry.artContent!.SetTriggerStatus();
    }

    double ClampToEnd(double offset) => Math.Min(offset, Math.Max(0, MaxScroll));

    void UpdateTweenPos()
    {
        if (!tween.IsActive) return;
        // Clamp, because entries may have been removed during the animation.
        scrolled = ClampToEnd(tween.Advance(App.Current.Clock.Delta));
        UpdateShowAndHide();
    }

    /// <summary>Scrolls by the step, clamped to the ends. Hitting an end stops the inertia.</summary>
    void UpdateAllPos(double step)
    {
        if (step == 0 || (step > 0 && MaxScroll < 0)) return;
        var wasAtEnd = MaxScroll == scrolled;
        var target = scrolled + step;
        scrolled = Math.Max(0, ClampToEnd(target));
        if (scrolled != target) inertia.Stop();
        isSizeChanged = true;
        if (step < 0)
        {
            slidToBottomCallbackEnable = true;
        }
        else if (wasAtEnd && slidToBottomCallbackEnable && slidToBottomCallback != null)
        {
            slidToBottomCallbackEnable = false;
            slidToBottomCallback();
        }
    }

    /// <summary>Updates the viewport and layout if the queue has moved or been resized.</summary>
    void UpdateRect()
    {
        if (Area != lastArea) isSizeChanged = true;
        lastArea = Area;
        if (View == lastView) return;
        lastView = View;
        foreach (var entry in shownList) entry.artContent!.UIPnl?.PanelArea = lastView;
    }

    DQueueDataContent? Find(int index) => index >= 0 && index < dataList.Count ? dataList[index] : null;

    bool IsKnownType(int typeIndex) => typeIndex >= 0 && typeIndex < typeAndStyleArray.Length;

    float LengthOf(int typeIndex)
    {
        if (!IsKnownType(typeIndex)) return 0;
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

    void RefreshDataFromIndex(int index)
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
        if (entry.artContent != null || !IsKnownType(entry.TypeIndex)) return;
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
