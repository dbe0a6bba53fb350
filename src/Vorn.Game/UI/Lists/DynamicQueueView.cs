using System.Numerics;
using Vorn.Core;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// Entries of several kinds one after the other, such as the lines of a chat. The newest come last, and a script decides whether
/// the view follows them. For taps it calls <see cref="InitDynamicContent"/>, registers the queue with its panel at the same
/// touch level, and only then adds entries. Without a described queue it does nothing and answers nothing.
/// </summary>
public sealed class DynamicQueueView : UIComponent
{
    DynamicQueueContainer? dynamicQueueContainer;
    int orgDepth;
    BaseDelegate<int, string?>? orgSelectedCallback;

    /// <param name="depth">The cells' touch level.</param>
    /// <param name="clickCallback">Gets the entry that was tapped, from 0, and the id of the button in it, or nil.</param>
    [ForScripts]
    public void InitDynamicContent(int depth, BaseDelegate<int, string?>? clickCallback)
    {
        (orgDepth, orgSelectedCallback) = (depth, clickCallback);
        DoWhenCanInit();
    }

    /// <param name="compType">The kind of the entry, from 0, as described.</param>
    /// <param name="changeReqArray">What it says of the elements of its cell.</param>
    [ForScripts]
    public void EnqueueData(int compType, DDataUpdateReq[]? changeReqArray) =>
        dynamicQueueContainer?.EnqueueContentData(compType, changeReqArray, -1);

    /// <param name="index">Of the entry before which it comes.</param>
    /// <inheritdoc cref="EnqueueData"/>
    [ForScripts]
    public void InsertData(int compType, int index, DDataUpdateReq[]? changeReqArray) =>
        dynamicQueueContainer?.EnqueueContentData(compType, changeReqArray, index);

    [ForScripts]
    public void ChangeContent(int index, DDataUpdateReq[]? changeReqArray) =>
        dynamicQueueContainer?.ChangeContentData(index, changeReqArray);

    [ForScripts]
    public void RemoveContent(int index) => dynamicQueueContainer?.RemoveContentData(index);

    [ForScripts]
    public void clear() => dynamicQueueContainer?.ClearQueueData();

    /// <inheritdoc cref="DynamicQueueContainer.AttachIndexToTop"/>
    [ForScripts]
    public void AttachIndexToTop(int index) => dynamicQueueContainer?.AttachIndexToTop(index);

    /// <inheritdoc cref="DynamicQueueContainer.SetLastestToBottom"/>
    [ForScripts]
    public void SetLastestToBottom(bool isTween) => dynamicQueueContainer?.SetLastestToBottom(isTween && IsActuallyShowing);

    /// <inheritdoc cref="DynamicQueueContainer.MoveToBottom"/>
    [ForScripts]
    public void MoveToBottom() => dynamicQueueContainer?.MoveToBottom();

    /// <inheritdoc cref="DynamicQueueContainer.IsOnBottom"/>
    [ForScripts]
    public bool IsOnBottom() => dynamicQueueContainer?.IsOnBottom() ?? true;

    /// <inheritdoc cref="DynamicQueueContainer.GetToBottomDis"/>
    [ForScripts]
    public float GetToBottomDis() => dynamicQueueContainer?.GetToBottomDis() ?? 0;

    /// <inheritdoc cref="DynamicQueueContainer.SetSliderToBottomCallback"/>
    [ForScripts]
    public void SetSliderToBottomCallback(BaseDelegate? sliderToBottomCallback)
    {
        if (sliderToBottomCallback != null) dynamicQueueContainer?.SetSliderToBottomCallback(sliderToBottomCallback);
    }

    /// <inheritdoc cref="DynamicQueueContainer.StartMoveContent"/>
    [ForScripts]
    public void StartMoveContent(Vector2 delta) => dynamicQueueContainer?.StartMoveContent(delta);

    /// <inheritdoc cref="DynamicQueueContainer.MoveContent"/>
    [ForScripts]
    public void MoveContent(Vector2 delta) => dynamicQueueContainer?.MoveContent(delta);

    /// <inheritdoc cref="DynamicQueueContainer.EndMoveContent"/>
    [ForScripts]
    public void EndMoveContent(Vector2 delta) => dynamicQueueContainer?.EndMoveContent(delta);

    /// <summary>The panel of an entry's cell, while it has one.</summary>
    [ForScripts]
    public UICompInstance? FindSubComp(string name, int order) => dynamicQueueContainer?.FindSubComp(name, order);

    /// <summary>Where an entry is on the screen while nothing is scrolled.</summary>
    [ForScripts]
    public Vector2 GetItemInListPos(int index)
    {
        if (dynamicQueueContainer == null) return Vector2.Zero;
        return Vector2.Transform(dynamicQueueContainer.GetPosByIndex(index, applyMovePos: false), Transform.ToWorld);
    }

    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        if (!base.ReadElemData(elemData, useAnchorPosition)) return false;
        DropContainer();
        if (HasDynamicQueueCompData && GetComponentRectTransform()) ReadDynamicQueueCompData(Data.dynamicQueueCompData!);
        return true;
    }

    public override ViewTrigger? FindTriggerInListOrQueueWithSameID(string id) =>
        dynamicQueueContainer?.FindTriggerWithSameID(id);

    public override void SetViewTrigger(ViewTrigger vt)
    {
        base.SetViewTrigger(vt);
        DoWhenCanInit();
    }

    public override bool TriggerActive()
    {
        if (!base.TriggerActive()) return false;
        dynamicQueueContainer?.SetTriggerActive(true);
        dynamicQueueContainer?.OnShow();
        return true;
    }

    public override bool TriggerDeactive()
    {
        if (!base.TriggerDeactive()) return false;
        dynamicQueueContainer?.SetTriggerActive(false);
        dynamicQueueContainer?.OnHide();
        return true;
    }

    public override void Show()
    {
        base.Show();
        dynamicQueueContainer?.OnShow();
    }

    public override void Hide()
    {
        base.Hide();
        dynamicQueueContainer?.OnHide();
    }

    public override void OnReuse()
    {
        Recycle();
        base.OnReuse();
    }

    public override void Recycle()
    {
        base.Recycle();
        DropContainer();
    }

    public override void Destroy()
    {
        base.Destroy();
        DropContainer();
    }

    internal override void OnWheel(float notches)
    {
        if (dynamicQueueContainer == null || App.Input.MouseHeld) return;
        var mouse = App.Input.MousePlace;
        StartMoveContent(mouse);
        EndMoveContent(mouse + Drag.OfWheel(notches, Data.dynamicQueueCompData!.isVertical == 0));
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (IsElemShowing) dynamicQueueContainer?.Update();
    }

    protected override void OnLateUpdate()
    {
        if (IsElemShowing) dynamicQueueContainer?.DoWhenSizeChange();
    }

    void ReadDynamicQueueCompData(DynamicQueueCompData compData)
    {
        var (names, sizes) = (compData.childIds, compData.childSizes);
        // Kinds without a size each can't be told apart; the queue stays empty.
        TypeAndSize[] types = names.Length != sizes.Length
            ? []
            : [.. names.Zip(sizes, static (name, size) => new TypeAndSize(name, size * UIRoot.ScaleFactorBaseOn720))];
        dynamicQueueContainer =
            new DynamicQueueContainer(Transform, isSideways: compData.isVertical != 1, types, UiPanel?.PanelOrder ?? 0);
    }

    /// <summary>Whichever comes last, the script's callback or the trigger, sets taps up.</summary>
    void DoWhenCanInit()
    {
        if (viewTrigger == null || orgSelectedCallback == null || dynamicQueueContainer == null) return;
        dynamicQueueContainer.SetClickCallback(orgDepth, viewTrigger.SetListOrQueueSelectedCallback(orgSelectedCallback));
        dynamicQueueContainer.SetTriggerActive(IsActuallyShowing);
    }

    void DropContainer()
    {
        dynamicQueueContainer?.OnRecycle();
        dynamicQueueContainer = null;
    }
}
