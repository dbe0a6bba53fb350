using System.Numerics;
using Vorn.Core;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A scrolling sequence of entries with different cell types, such as chat lines. New entries go last; the script decides whether
/// the view follows them. To receive taps, a script calls <see cref="InitDynamicContent"/> and registers the queue with its panel
/// at the same touch depth before adding entries. If the element has no queue data, calls do nothing and return default values.
/// </summary>
public sealed class DynamicQueueView : DynamicView
{
    DynamicQueueContainer? container;
    int orgDepth;
    BaseDelegate<int, string?>? orgSelectedCallback;

    private protected override bool HasContainer => container != null;

    private protected override bool IsHorizontal => Data.dynamicQueueCompData!.isVertical == 0;

    /// <param name="depth">The touch depth of the cells.</param>
    /// <param name="clickCallback">Receives the tapped entry's zero-based index and the tapped button's id, or nil.</param>
    [ForScripts]
    public void InitDynamicContent(int depth, BaseDelegate<int, string?>? clickCallback)
    {
        orgDepth = depth;
        orgSelectedCallback = clickCallback;
        TryEnableTaps();
    }

    /// <param name="compType">Zero-based index into the cell types of the element's queue data.</param>
    /// <param name="changeReqArray">The values this entry sets on its cell's elements.</param>
    [ForScripts]
    public void EnqueueData(int compType, DDataUpdateReq[]? changeReqArray) =>
        container?.EnqueueContentData(compType, changeReqArray, -1);

    /// <param name="index">The new entry is inserted before the entry at this index.</param>
    /// <inheritdoc cref="EnqueueData"/>
    [ForScripts]
    public void InsertData(int compType, int index, DDataUpdateReq[]? changeReqArray) =>
        container?.EnqueueContentData(compType, changeReqArray, index);

    [ForScripts]
    public void ChangeContent(int index, DDataUpdateReq[]? changeReqArray) =>
        container?.ChangeContentData(index, changeReqArray);

    [ForScripts]
    public void RemoveContent(int index) => container?.RemoveContentData(index);

    [ForScripts]
    public void clear() => container?.ClearQueueData();

    /// <inheritdoc cref="DynamicQueueContainer.AttachIndexToTop"/>
    [ForScripts]
    public void AttachIndexToTop(int index) => container?.AttachIndexToTop(index);

    /// <inheritdoc cref="DynamicQueueContainer.SetLastestToBottom"/>
    [ForScripts]
    public void SetLastestToBottom(bool isTween) => container?.SetLastestToBottom(isTween && IsActuallyShowing);

    /// <inheritdoc cref="DynamicQueueContainer.MoveToBottom"/>
    [ForScripts]
    public void MoveToBottom() => container?.MoveToBottom();

    /// <inheritdoc cref="DynamicQueueContainer.IsOnBottom"/>
    [ForScripts]
    public bool IsOnBottom() => container?.IsOnBottom() ?? true;

    /// <inheritdoc cref="DynamicQueueContainer.GetToBottomDis"/>
    [ForScripts]
    public float GetToBottomDis() => container?.GetToBottomDis() ?? 0;

    /// <inheritdoc cref="DynamicQueueContainer.SetSliderToBottomCallback"/>
    [ForScripts]
    public void SetSliderToBottomCallback(BaseDelegate? sliderToBottomCallback)
    {
        if (sliderToBottomCallback != null) container?.SetSliderToBottomCallback(sliderToBottomCallback);
    }

    /// <inheritdoc cref="DynamicQueueContainer.StartMoveContent"/>
    [ForScripts]
    public override void StartMoveContent(Vector2 delta) => container?.StartMoveContent(delta);

    /// <inheritdoc cref="DynamicQueueContainer.MoveContent"/>
    [ForScripts]
    public void MoveContent(Vector2 delta) => container?.MoveContent(delta);

    /// <inheritdoc cref="DynamicQueueContainer.EndMoveContent"/>
    [ForScripts]
    public override void EndMoveContent(Vector2 delta) => container?.EndMoveContent(delta);

    /// <summary>Returns the panel of the entry's cell, or null while the entry has no cell.</summary>
    [ForScripts]
    public UICompInstance? FindSubComp(string name, int order) => container?.FindSubComp(name, order);

    /// <summary>Returns the entry's screen position, ignoring the scroll offset.</summary>
    [ForScripts]
    public Vector2 GetItemInListPos(int index)
    {
        if (container == null) return Vector2.Zero;
        return Vector2.Transform(container.GetPosByIndex(index, applyMovePos: false), Transform.LocalToWorld);
    }

    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        if (!base.ReadElemData(elemData, useAnchorPosition)) return false;
        ReleaseContainer();
        if (HasDynamicQueueCompData && GetComponentRectTransform()) ReadDynamicQueueCompData(Data.dynamicQueueCompData!);
        return true;
    }

    public override ViewTrigger? FindTriggerInListOrQueueWithSameID(string id) =>
        container?.FindTriggerWithSameID(id);

    public override void SetViewTrigger(ViewTrigger vt)
    {
        base.SetViewTrigger(vt);
        TryEnableTaps();
    }

    public override bool TriggerActive()
    {
        if (!base.TriggerActive()) return false;
        container?.SetTriggerActive(true);
        container?.OnShow();
        return true;
    }

    public override bool TriggerDeactive()
    {
        if (!base.TriggerDeactive()) return false;
        container?.SetTriggerActive(false);
        container?.OnHide();
        return true;
    }

    public override void Show()
    {
        base.Show();
        container?.OnShow();
    }

    public override void Hide()
    {
        base.Hide();
        container?.OnHide();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (IsElemShowing) container?.Update();
    }

    protected override void OnLateUpdate()
    {
        if (IsElemShowing) container?.DoWhenSizeChange();
    }

    private protected override void ReleaseContainer()
    {
        container?.OnRecycle();
        container = null;
    }

    void ReadDynamicQueueCompData(DynamicQueueCompData compData)
    {
        var (names, sizes) = (compData.childIds, compData.childSizes);
        // If the cell types and sizes differ in number, the queue stays empty.
        TypeAndSize[] types = names.Length != sizes.Length
            ? []
            : [.. names.Zip(sizes, static (name, size) => new TypeAndSize(name, size * UIRoot.ScaleFactorBaseOn720))];
        container =
            new DynamicQueueContainer(Transform, isSideways: compData.isVertical != 1, types, UiPanel?.PanelOrder ?? 0);
    }

    /// <summary>Enables taps once both the script's callback and the trigger are set, in either order.</summary>
    void TryEnableTaps()
    {
        if (viewTrigger == null || orgSelectedCallback == null || container == null) return;
        container.SetClickCallback(orgDepth, viewTrigger.SetListOrQueueSelectedCallback(orgSelectedCallback));
        container.SetTriggerActive(IsActuallyShowing);
    }
}
