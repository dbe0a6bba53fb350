using System.Globalization;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// Base class of all panel elements. Used directly, it is a plain container for other elements.
/// </summary>
/// <remarks>
/// <para>
/// <b>Lifecycle.</b> The panel instantiates the element from a template, parents it, and calls <see cref="ReadElemData"/>. Two
/// updates later <see cref="PlayEnterTween"/> runs, and after <see cref="OnFinishReadElemData"/> the element is ready. It can
/// then be shown, hidden, pooled (<see cref="Recycle"/>), reused (<see cref="OnReuse"/>) and finally destroyed.
/// <see cref="Status"/> holds the current state.
/// </para>
/// <para>
/// <b>Subclassing.</b> Call the base method in every override, and register the class in <see cref="ElementKinds"/>.
/// <see cref="imageComp"/> and the other component fields are null before ReadElemData and after Destroy, so check them on
/// every use.
/// </para>
/// <para>
/// <b>Hiding</b> moves the element off screen to the upper right instead of deactivating it. In a panel with its own canvas,
/// <see cref="OnActuallyShow"/> and <see cref="OnActuallyHide"/> are called when the effective visibility changes.
/// </para>
/// <para>
/// <b>Touches</b> arrive through the element's <see cref="ViewTrigger"/>: first at <see cref="OnPressDown"/>,
/// <see cref="OnMove"/>, <see cref="OnReleaseUp"/> or <see cref="OnCancel"/>, then at the callbacks registered with the panel.
/// </para>
/// <para>
/// <b>Structure.</b> This class owns the lifecycle and decides what is allowed in which state. The work is done by
/// <see cref="ElementLayout"/>, <see cref="ElementImage"/> and the other Element classes, which own their state.
/// UIComponent.Layout.cs and UIComponent.Graphics.cs forward the rest of the public API to those classes, and declare no fields.
/// </para>
/// </remarks>
public partial class UIComponent : Component
{
    /// <summary>The <see cref="SetChangeState"/> value that greys an element out.</summary>
    public const int STATE_GRAY = -1;

    /// <summary>In a description, this material name means "no material".</summary>
    public const string DEFAULT_MATERIAL_NAME = "Default UI Material";

    protected RawImage? rawImageComp;
    protected OverWriteInputField? inputFieldComp;

    readonly ElementLayout layout;
    readonly ElementTweener tweener;
    readonly ElementTouch touch;
    readonly ElementImage image = new();
    readonly ElementText text = new();
    readonly ElementEffects effects = new();
    readonly ElementBadge badge = new();
    ElementData? elementData;
    string? elementName;
    bool lastActuallyShowState;
    Color cacheColor;
    // Where the panel put the element, if a script has moved it to another parent.
    (Transform? Parent, bool IsAnchored)? describedParent;
    BaseDelegate? inOutTweenCallback;

    public UIComponent()
    {
        layout = new ElementLayout(this);
        tweener = new ElementTweener(layout);
        touch = new ElementTouch(layout);
    }

    [ForScripts]
    public string CustomID => elementData?.customId ?? "";

    public string ElemId => elementData?.elemId ?? "";

    /// <summary>True if positions are relative to the anchors in the parent; false if they are in screen space.</summary>
    public bool UseAnchorPosition { get => layout.IsAnchored; set => layout.IsAnchored = value; }

    /// <summary>The element's own visibility flag; see also <see cref="IsActuallyShowing"/>.</summary>
    public bool IsElemShowing { get; set; }

    public UICompInstance? UiPanel { get; set; }

    public ElementStatus Status { get; set; } = ElementStatus.Created;

    /// <summary>Nesting depth in the panel; 1 for a direct child.</summary>
    public uint Layer { get; set; } = 1;

    /// <summary>True if neither the element nor its panel is hidden.</summary>
    public bool IsActuallyShowing => IsElemShowing && UiPanel?.IsPanelShowing != false && Running;

    public bool CanPlayTween => hasReadElemData && IsActuallyShowing;

    public bool HasEnterTween => elementData?.enterRtCompData is { isInited: true };

    public bool HasExitTween => elementData?.exitRtCompData is { isInited: true };

    public bool HasRectTransformCompData => elementData?.rtCompData is { isInited: true };

    public bool HasImageCompData => elementData?.imageCompData is { isInited: true };

    public bool HasTextCompData => elementData?.textCompData is { isInited: true };

    public bool HasTextEffectCompData => elementData?.textEffectCompData is { isInited: true };

    public bool HasInputFieldCompData => elementData?.inputFieldCompData is { isInited: true };

    public bool HasDynamicListCompData => elementData?.dynamicListCompData is { isInited: true };

    public bool HasDynamicQueueCompData => elementData?.dynamicQueueCompData is { isInited: true };

    /// <summary>Used as the scene object's name and in log messages.</summary>
    public string ElementName => string.IsNullOrEmpty(elementName) ? elementName = MakeName() : elementName;

    /// <summary>The element's description. Throws if none has been assigned.</summary>
    protected internal ElementData Data => elementData ?? throw new InvalidOperationException("This element has no description.");

    protected bool HasData => elementData != null;

    /// <summary>True if the description was read without errors.</summary>
    protected bool hasReadElemData { get; private set; }

    /// <summary>True if <see cref="OnFinishReadElemData"/> has run since the description was last read.</summary>
    protected bool finishReadElemData { get; private set; }

    protected ViewTrigger? viewTrigger => touch.Trigger;

    /// <summary>The panel is nested in another panel, so the element gets no canvas visibility events.</summary>
    bool IsInSubPanel => UiPanel is { HasSelfCanvas: false };

    /// <summary>Returns the description's presets for a state; usually zero or one.</summary>
    protected List<ElemPresetData> PresetsOf(int state) =>
        elementData?.presetDataList.FindAll(preset => preset.presetId == state) ?? [];

    /// <summary>Assigns the description and names the object. Called before <see cref="ReadElemData"/>.</summary>
    internal void SetDescription(ElementData data)
    {
        elementData = data;
        Object.Name = ElementName;
    }

    [ForScripts]
    public bool GetElemShowState() => IsElemShowing;

    [ForScripts]
    public SceneObject GetGameObject() => Object;

    /// <param name="elemData">Null rereads the current description.</param>
    /// <param name="useAnchorPosition">Null leaves <see cref="UseAnchorPosition"/> unchanged.</param>
    /// <returns>False if any part could not be read; the element then ignores layout changes and tweens.</returns>
    public virtual bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        elementData = elemData ?? elementData;
        if (elementData == null) return false;
        UseAnchorPosition = useAnchorPosition ?? UseAnchorPosition;
        hasReadElemData = (!HasImageCompData || ReadImageCompData())
            && (!HasTextCompData || ReadTextCompData())
            && (!HasInputFieldCompData || ReadInputFieldCompData())
            && (!HasRectTransformCompData || ReadRectTransformCompData());
        finishReadElemData = false;
        IsElemShowing = Object.Active;
        Status = ElementStatus.ResLoading;
        return hasReadElemData;
    }

    /// <param name="cb">Called once when the tween ends; immediately if there is no enter tween to play.</param>
    /// <returns>False if the element's state does not allow the tween.</returns>
    public bool PlayEnterTween(BaseDelegate? cb)
    {
        if (Status != ElementStatus.ResLoading) return false;
        inOutTweenCallback = cb;
        if (CanPlayTween && HasEnterTween)
        {
            var from = Data.enterRtCompData!;
            Status = ElementStatus.TweenEnter;
            tweener.Play(layout.PoseOf(from), layout.Rest, from.tweenTime, OnEnterTweenEndCallBack);
        }
        else
        {
            Status = ElementStatus.ResLoaded;
            AfterLoadProcess();
        }
        return true;
    }

    public void InterruptEnterTween()
    {
        tweener.Finish();
        AfterLoadProcess();
        // Finishing the tween has moved the element to its rest position.
        if (!IsElemShowing) SetToDisablePlace();
    }

    /// <summary>Plays the exit tween, then calls the callback or, without one, recycles the element.</summary>
    /// <inheritdoc cref="PlayEnterTween"/>
    public bool PlayExitTween(BaseDelegate? cb)
    {
        if (Status != ElementStatus.Normal || !CanPlayTween || !HasExitTween) return false;
        TriggerDeactive();
        inOutTweenCallback = cb;
        Status = ElementStatus.TweenExit;
        var to = Data.exitRtCompData!;
        tweener.Play(layout.Rest, layout.PoseOf(to), to.tweenTime, OnExitTweenEndCallBack);
        return true;
    }

    [ForScripts]
    public virtual void Show()
    {
        if (IsElemShowing) return;
        IsElemShowing = true;
        CheckActuallyShowStateChange();
        if (IsInSubPanel) TriggerActive();
        EffectActive();
    }

    [ForScripts]
    public virtual void Hide()
    {
        if (!IsElemShowing) return;
        IsElemShowing = false;
        SetToDisablePlace();
        CheckActuallyShowStateChange();
        if (IsInSubPanel) TriggerDeactive();
        EffectDeactive();
    }

    public void CheckActuallyShowStateChange()
    {
        if (IsInSubPanel || IsActuallyShowing == lastActuallyShowState) return;
        lastActuallyShowState = !lastActuallyShowState;
        if (lastActuallyShowState) OnActuallyShow();
        else OnActuallyHide();
    }

    public virtual void OnActuallyShow()
    {
        if (Status == ElementStatus.ResLoaded)
        {
            AfterLoadProcess();
            return;
        }
        TriggerActive();
        EffectActive();
    }

    public virtual void OnActuallyHide()
    {
        if (Status == ElementStatus.TweenEnter)
        {
            InterruptEnterTween();
            return;
        }
        TriggerDeactive();
        EffectDeactive();
    }

    /// <summary>Ends the current use of the element, and resets the element to its template and description.</summary>
    [ForScripts]
    public virtual void OnReuse()
    {
        if (!hasReadElemData) return;
        Recycle();
        ReturnToParent();
        RecycleImageMateril();
        image.Reset();
        ReadElemData(null, null);
    }

    /// <summary>Resets the element while its panel stays open.</summary>
    internal virtual void ResetInPlace()
    {
        OnReuse();
        PlayEnterTween(null);
        CheckActuallyShowStateChange();
        // The elements of a nested panel hide one by one, and the reset has shown this one.
        if (IsInSubPanel && !UiPanel!.IsPanelShowing) Hide();
    }

    /// <summary>Stops effects and returns the red dot. Graphics and their resources are kept for reuse.</summary>
    public virtual void Recycle()
    {
        if (Status < ElementStatus.Created) return;
        Status = ElementStatus.Recycled;
        // Reset here: the canvas was disabled while the panel still counted as shown, so no hide event was raised.
        lastActuallyShowState = false;
        effects.StopAll();
        badge.Release();
    }

    /// <summary>Clears the state set by <see cref="ReadElemData"/>. Call before reading a different description.</summary>
    public virtual void ClearData()
    {
        hasReadElemData = finishReadElemData = UseAnchorPosition = false;
        touch.Trigger = null;
        DetachComponents();
    }

    /// <summary>Releases all resources. The scene object is destroyed with the panel's object.</summary>
    [ForScripts]
    public virtual void Destroy()
    {
        if (Status == ElementStatus.Destoryed) return;
        Status = ElementStatus.Destoryed;
        RecycleSpriteRes();
        RecycleImageMateril();
        RecycleFontRes();
        RecycleTextMaterialRes();
        badge.Release();
        effects.StopAll();
        UiPanel = null;
        DetachComponents();
    }

    /// <summary>Marks the element as ready and, if it is visible, enables its touch area and effects.</summary>
    public virtual void OnFinishReadElemData()
    {
        finishReadElemData = true;
        if (IsActuallyShowing)
        {
            TriggerActive();
            EffectActive();
        }
        else
        {
            TriggerDeactive();
            EffectDeactive();
        }
        if (touch.feedBack != null) ResetFeedBackType();
        else touch.feedBack = UIFeedBack.Create(this, elementData);
        Status = ElementStatus.Normal;
    }

    /// <summary>Reapplies the panel's position, scale and colour.</summary>
    public void UpdatePanelData()
    {
        if (!IsElemShowing || !hasReadElemData || UiPanel == null) return;
        UpdatePosition();
        UpdateScale();
        UpdateColor(null);
    }

    public void AfterLoadProcess()
    {
        if (!finishReadElemData) OnFinishReadElemData();
        if (IsElemShowing && layout.hasCachePos) UpdatePosition();
        TakeInOutCallback()?.Invoke();
    }

    /// <summary>Overridden by lists and queues to search their cells.</summary>
    public virtual ViewTrigger? FindTriggerInListOrQueueWithSameID(string id) => null;

    public virtual void SetViewTrigger(ViewTrigger vt) => touch.Trigger = vt;

    /// <summary>Enables the touch area if the element is visible.</summary>
    public virtual bool TriggerActive() => IsActuallyShowing && touch.SetActive(true);

    public virtual bool TriggerDeactive() => touch.SetActive(false);

    /// <summary>Moves the touch area to the element's current position.</summary>
    [ForScripts]
    public void UpdateTriggerPos() => touch.MoveArea();

    public virtual void OnPressDown() => touch.Press();

    public virtual void OnMove() { }

    public virtual void OnReleaseUp() => touch.Release();

    public virtual void OnCancel() => touch.Release();

    /// <param name="type">0: none, 1: darken, 2: shrink. Ignored if the element's description has no feedback.</param>
    [ForScripts]
    public void SetFeedBackType(int type) => touch.feedBack?.SetFeedBackType((UIFeedBack.FeedBackType)type);

    [ForScripts]
    public void ResetFeedBackType()
    {
        if (elementData != null) SetFeedBackType(elementData.feedBackType);
    }

    /// <summary>Called when the mouse wheel turns over the touch area. Positive is up.</summary>
    internal virtual void OnWheel(float notches) { }

    protected override void OnEnabled() => CheckActuallyShowStateChange();

    protected override void OnDisabled() => CheckActuallyShowStateChange();

    protected override void OnCanvasChanged() => CheckActuallyShowStateChange();

    protected override void OnUpdate()
    {
        switch (Status)
        {
            case ElementStatus.ResLoaded:
                AfterLoadProcess();
                break;
            case ElementStatus.TweenEnter or ElementStatus.TweenPlaying or ElementStatus.TweenExit:
                if (IsElemShowing) UpdateTween();
                break;
            case ElementStatus.Normal:
                if (IsElemShowing && layout.hasCachePos) UpdatePosition();
                touch.feedBack?.Update();
                break;
        }
        // In every frame, because the element also moves with its parents, and leaves the screen when one of them is hidden.
        UpdateTriggerPos();
    }

    string MakeName()
    {
        if (elementData == null) return "";
        var id = elementData.customId.Length > 0 ? elementData.customId : elementData.elemId;
        return string.Create(CultureInfo.InvariantCulture, $"{elementData.elemOrder:D3}({elementData.elemType}){id}");
    }

    void OnEnterTweenEndCallBack(bool b) => Status = ElementStatus.ResLoaded;

    void OnExitTweenEndCallBack(bool b)
    {
        // With a callback, recycling is left to the caller, which may still need the element.
        if (TakeInOutCallback() is { } ended) ended();
        else Recycle();
    }

    BaseDelegate? TakeInOutCallback()
    {
        var callback = inOutTweenCallback;
        inOutTweenCallback = null;
        return callback;
    }

    void DetachComponents()
    {
        layout.Detach();
        image.Detach();
        text.Detach();
        rawImageComp = null;
        inputFieldComp = null;
    }
}
