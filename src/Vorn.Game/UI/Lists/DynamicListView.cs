using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A scrolling list whose entries all use the same cell panel. To receive taps, a script calls, in this order:
/// <see cref="SetDynamicStyle"/>, <see cref="InitDynamicContent"/>, the panel's RegistButtonTrigger (with the same touch depth,
/// and callbacks that forward to the drag methods), <see cref="AddDynamicContent(DDataUpdateReq[])"/>.
/// Until the style is set, or if the element has no list data, calls do nothing and return default values.
/// </summary>
public sealed class DynamicListView : DynamicView
{
    DynamicListContainer? container;
    string panelName = "";
    BaseDelegate<int, string?>? orgSelectedCallback;

    private protected override bool HasContainer => container != null;

    private protected override bool IsHorizontal => Data.dynamicListCompData!.isScrollX != 0;

    /// <param name="panelName">The panel that each cell instantiates.</param>
    /// <param name="depth">The touch depth of the cells.</param>
    [ForScripts]
    public void SetDynamicStyle(string panelName, int depth)
    {
        container?.OnRecycle();
        if (!hasReadElemData || !HasDynamicListCompData || !GetComponentRectTransform()) return;
        this.panelName = panelName;
        container ??= new DynamicListContainer();
        container.Init(ReadDynamicListCompData(Data.dynamicListCompData!), Transform);
        container.SetTriggerActive(IsActuallyShowing);
        container.SetContentStyle(panelName, depth, IsElemShowing, UiPanel?.PanelOrder ?? 0);
    }

    /// <summary>Removes all entries and scrolls to the start.</summary>
    /// <param name="clickCallback">Receives the tapped entry's zero-based index and the tapped button's id, or nil.</param>
    [ForScripts]
    public void InitDynamicContent(BaseDelegate<int, string?>? clickCallback)
    {
        orgSelectedCallback = clickCallback;
        ClearData(true);
    }

    [ForScripts]
    public void ClearData(bool bReset)
    {
        if (bReset) ResetPosAsNew();
        container?.ClearData();
    }

    /// <param name="changeReqArray">The values this entry sets on its cell's elements.</param>
    [ForScripts]
    public void AddDynamicContent(DDataUpdateReq[]? changeReqArray)
    {
        if (changeReqArray == null) return;
        container?.AddSingleContentData(changeReqArray);
        EnterPool(changeReqArray);
    }

    [ForScripts]
    public void AddDynamicContent(object? notAnArray) => CustomDebug.LogError("!LuaTypes.LUA_TTABLE");

    /// <param name="index">Zero-based.</param>
    [ForScripts]
    public void ChangeDynamicContent(int index, DDataUpdateReq[]? changeReqArray)
    {
        if (changeReqArray == null) return;
        container?.ChangeDynamicContentData(index, changeReqArray);
        EnterPool(changeReqArray);
    }

    /// <inheritdoc cref="DynamicListContainer.RemoveSingleContentData"/>
    [ForScripts]
    public void RemoveDynamicContent(int index) => container?.RemoveSingleContentData(index);

    /// <inheritdoc cref="DynamicListContainer.StartMoveContent"/>
    [ForScripts]
    public override void StartMoveContent(Vector2 delta) => container?.StartMoveContent(delta);

    /// <inheritdoc cref="DynamicListContainer.StartMoveContent"/>
    [ForScripts]
    public void MoveContent(Vector2 delta) => container?.MoveContent(delta);

    /// <inheritdoc cref="DynamicListContainer.EndMoveContent"/>
    [ForScripts]
    public override void EndMoveContent(Vector2 delta) => container?.EndMoveContent(delta);

    [ForScripts]
    public void ResetPosAsNew() => container?.ResetPosAsNew();

    [ForScripts]
    public void SetPosToButtom() => container?.SetPosToButtom(); // sic

    /// <inheritdoc cref="DynamicListContainer.SetPosToIndex"/>
    [ForScripts]
    public void SetPosToIndex(int index) => container?.SetPosToIndex(index);

    /// <inheritdoc cref="DynamicListContainer.MoveElementInside"/>
    [ForScripts]
    public void MoveElementInside(int index) => container?.MoveElementInside(index);

    /// <inheritdoc cref="DynamicListContainer.SetLoop"/>
    [ForScripts]
    public void SetLoop(bool value) => container?.SetLoop(value);

    /// <inheritdoc cref="DynamicListContainer.RegistDistanceToBottomCB"/>
    [ForScripts]
    public void RegistDistanceToBottomCB(float cbDistance, BaseDelegate<float>? cbFunc) =>
        container?.RegistDistanceToBottomCB(cbDistance, cbFunc);

    /// <inheritdoc cref="DynamicListContainer.GetCurrentDistanceToBottom"/>
    [ForScripts]
    public float GetCurrentDistanceToBottom() => container?.GetCurrentDistanceToBottom() ?? 0;

    /// <summary>Returns the panel of the entry's cell, or null while the entry has no cell.</summary>
    [ForScripts]
    public UICompInstance? FindSubComp(string name, int index0) => container?.FindSubComp(name, index0);

    /// <param name="index1">One-based.</param>
    [ForScripts]
    public UIComponent? GetContentElement(int index1, string contentCustomId) =>
        index1 < 1 ? null : FindSubComp(panelName, index1 - 1)?.GetElement(contentCustomId);

    /// <summary>Returns the entry's screen position, even if the entry is scrolled out of view.</summary>
    [ForScripts]
    public Vector3 GetItemInListPos(int index, string? itemID) =>
        container == null ? Vector3.Zero : Transform.ToWorldPoint(new Vector3(container.GetPosByInList(index), 0));

    [ForScripts]
    public void SetDepth(int depth) => container?.SetDListArtContentDepth(depth);

    /// <summary>Updates the touch areas of the buttons inside the cells. Each press does so too.</summary>
    [ForScripts]
    public void UpdateElementTriggerAera() => container?.UpdateElementTrigger(); // sic

    [ForScripts]
    public override ViewTrigger? FindTriggerInListOrQueueWithSameID(string id) => container?.FindTriggerWithSameID(id);

    public override void SetViewTrigger(ViewTrigger vt)
    {
        base.SetViewTrigger(vt);
        if (orgSelectedCallback != null) container?.SetClickCallback(vt.SetListOrQueueSelectedCallback(orgSelectedCallback));
    }

    public override bool TriggerActive()
    {
        container?.SetTriggerActive(IsActuallyShowing);
        return base.TriggerActive();
    }

    public override bool TriggerDeactive()
    {
        container?.SetTriggerActive(false);
        return base.TriggerDeactive();
    }

    public override void EffectActive()
    {
        base.EffectActive();
        container?.ChangeEffectShow(true);
    }

    public override void EffectDeactive()
    {
        base.EffectDeactive();
        container?.ChangeEffectShow(false);
    }

    public override void Show()
    {
        base.Show();
        container?.SetShow(true);
    }

    public override void Hide()
    {
        base.Hide();
        container?.SetShow(false);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (IsElemShowing) container?.Update();
    }

    private protected override void ReleaseContainer()
    {
        container?.OnRecycle();
        container = null;
    }

    static ListLayout ReadDynamicListCompData(DynamicListCompData compData)
    {
        var scale = UIRoot.ScaleFactorBaseOn720;
        return new ListLayout(
            default, Count(compData.scrollSize.X), Count(compData.scrollSize.Y), compData.offset * scale,
            compData.padding * scale, compData.childSize * scale, compData.isScrollX != 0, compData.alignType == 1);

        static int Count(float visibleCells) => Math.Max(0, (int)MathF.Round(visibleCells));
    }

    static void EnterPool(DDataUpdateReq[] requests)
    {
        foreach (var request in requests) UIManager.Instance.UIPool.EnterPool(request);
    }
}
