using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A list of any number of entries that look alike. A script sets it up in this order, or taps don't arrive:
/// <see cref="SetDynamicStyle"/>, <see cref="InitDynamicContent"/>, the panel's RegistButtonTrigger with callbacks that lead to
/// <see cref="StartMoveContent"/> and the others, <see cref="AddDynamicContent(DDataUpdateReq[])"/>. The touch level has to be
/// the same in both. Without a list it does nothing and answers nothing.
/// </summary>
public sealed class DynamicListView : UIComponent
{
    DynamicListContainer? container;
    string panelName = "";
    BaseDelegate<int, string?>? orgSelectedCallback;

    /// <param name="panelName">The panel of the cells.</param>
    /// <param name="depth">The cells' touch level.</param>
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

    /// <summary>Empties it and scrolls back.</summary>
    /// <param name="clickCallback">Gets the entry that was tapped, from 0, and the id of the button in it, or nil.</param>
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

    /// <param name="changeReqArray">What the entry says of the elements of its cell.</param>
    [ForScripts]
    public void AddDynamicContent(DDataUpdateReq[]? changeReqArray)
    {
        if (changeReqArray == null) return;
        container?.AddSingleContentData(changeReqArray);
        EnterPool(changeReqArray);
    }

    [ForScripts]
    public void AddDynamicContent(object? notAnArray) => CustomDebug.LogError("!LuaTypes.LUA_TTABLE");

    /// <param name="index">From 0.</param>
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
    public void StartMoveContent(Vector2 delta) => container?.StartMoveContent(delta);

    /// <inheritdoc cref="DynamicListContainer.StartMoveContent"/>
    [ForScripts]
    public void MoveContent(Vector2 delta) => container?.MoveContent(delta);

    /// <inheritdoc cref="DynamicListContainer.EndMoveContent"/>
    [ForScripts]
    public void EndMoveContent(Vector2 delta) => container?.EndMoveContent(delta);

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

    /// <summary>The panel of the cell that shows an entry now.</summary>
    [ForScripts]
    public UICompInstance? FindSubComp(string name, int index0) => container?.FindSubComp(name, index0);

    /// <param name="index1">From 1.</param>
    [ForScripts]
    public UIComponent? GetContentElement(int index1, string contentCustomId) =>
        index1 < 1 ? null : FindSubComp(panelName, index1 - 1)?.GetElement(contentCustomId);

    /// <summary>Where an entry is on the screen, or would be.</summary>
    [ForScripts]
    public Vector3 GetItemInListPos(int index, string? itemID) =>
        container == null ? Vector3.Zero : Transform.ToWorldPoint(new Vector3(container.GetPosByInList(index), 0));

    [ForScripts]
    public void SetDepth(int depth) => container?.SetDListArtContentDepth(depth);

    /// <summary>For when buttons in the cells have moved.</summary>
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
        if (container == null || App.Input.MouseHeld) return;
        var mouse = App.Input.MousePlace;
        StartMoveContent(mouse);
        EndMoveContent(mouse + Drag.OfWheel(notches, Data.dynamicListCompData!.isScrollX != 0));
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (IsElemShowing) container?.Update();
    }

    static ListLayout ReadDynamicListCompData(DynamicListCompData compData)
    {
        var scale = UIRoot.ScaleFactorBaseOn720;
        return new ListLayout(
            default, Count(compData.scrollSize.X), Count(compData.scrollSize.Y), compData.offset * scale,
            compData.padding * scale, compData.childSize * scale, compData.isScrollX != 0, compData.alignType == 1);

        static int Count(float seen) => Math.Max(0, (int)MathF.Round(seen));
    }

    static void EnterPool(DDataUpdateReq[] requests)
    {
        foreach (var request in requests) UIManager.Instance.UIPool.EnterPool(request);
    }

    void DropContainer()
    {
        container?.OnRecycle();
        container = null;
    }
}
