using System.Globalization;
using System.Numerics;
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
/// <b>Hiding</b> moves the element off screen to the upper right instead of deactivating it; <see cref="cacheData"/> keeps the
/// rest position. In a panel with its own canvas, <see cref="OnActuallyShow"/> and <see cref="OnActuallyHide"/> are called when
/// the effective visibility changes.
/// </para>
/// <para>
/// <b>Touches</b> arrive through the element's <see cref="ViewTrigger"/>: first at <see cref="OnPressDown"/>,
/// <see cref="OnMove"/>, <see cref="OnReleaseUp"/> or <see cref="OnCancel"/>, then at the callbacks registered with the panel.
/// </para>
/// <para>
/// <b>Partial files.</b> Reading (setup from the description), Layout (position, size, rotation), Tweens, Touch, Graphics
/// (colour, text, sprite), Materials (materials, fonts) and Effects.
/// </para>
/// </remarks>
public partial class UIComponent : Component
{
    /// <summary>The <see cref="SetChangeState"/> value that greys an element out.</summary>
    public const int STATE_GRAY = -1;

    /// <summary>In a description, this material name means "no material".</summary>
    public const string DEFAULT_MATERIAL_NAME = "Default UI Material";

    protected Image? imageComp;
    protected RawImage? rawImageComp;
    protected Text? textComp;
    protected TextEffect? textEffectComp;
    protected OverWriteInputField? inputFieldComp;
    protected RectNode? rtComp;
    protected bool hasReadElemData, finishReadElemData;
    protected readonly UIElemCacheData cacheData = new();
    protected ViewTrigger? viewTrigger;

    ElementData? elementData;
    bool lastActuallyShowState;
    string? elementName;
    UIRedDot? redDot;
    UIFeedBack? feedBack;

    [ForScripts]
    public string CustomID => elementData?.customId ?? "";

    public string ElemId => elementData?.elemId ?? "";

    /// <summary>True if positions are relative to the anchors in the parent; false if they are in screen space.</summary>
    public bool UseAnchorPosition { get; set; }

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

    [ForScripts]
    public Transform? GetRectTransform() => rtComp == null ? null : Transform;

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

    /// <summary>Resets the element by rereading its description.</summary>
    [ForScripts]
    public virtual void OnReuse()
    {
        if (hasReadElemData) ReadElemData(null, null);
    }

    /// <summary>Stops effects and returns the red dot. Graphics and their resources are kept for reuse.</summary>
    public virtual void Recycle()
    {
        if (Status < ElementStatus.Created) return;
        Status = ElementStatus.Recycled;
        // Reset here: the canvas was disabled while the panel still counted as shown, so no hide event was raised.
        lastActuallyShowState = false;
        ClearEffect();
        StopSingleEffect();
        ReturnRedDot();
    }

    /// <summary>Clears the state set by <see cref="ReadElemData"/>. Call before reading a different description.</summary>
    public virtual void ClearData()
    {
        hasReadElemData = hasCachePos = finishReadElemData = UseAnchorPosition = false;
        viewTrigger = null;
        sprite.CancelPending();
        ClearComponentReferences();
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
        ReturnRedDot();
        ClearEffect();
        StopSingleEffect();
        UiPanel = null;
        ClearComponentReferences();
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
        if (feedBack != null) ResetFeedBackType();
        else feedBack = UIFeedBack.Create(this, elementData);
        Status = ElementStatus.Normal;
    }

    /// <summary>Switches the visual state. The base class only handles <see cref="STATE_GRAY"/>.</summary>
    [ForScripts]
    public virtual void SetChangeState(int state) => SetGray(state == STATE_GRAY);

    /// <summary>Shows a red dot badge with a count; 0 shows the dot without a number.</summary>
    [ForScripts]
    public void ShowPoint(int count)
    {
        if (redDot == null)
        {
            redDot = UIRedDotManager.Instance.CreateDot();
            redDot.SetParent(Transform);
        }
        redDot.Show(count);
    }

    [ForScripts]
    public void HidePoint() => redDot?.Hide();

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
        if (IsElemShowing && hasCachePos) UpdatePosition();
        TakeInOutCallback()?.Invoke();
    }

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
                if (hasCacheTriggerPos) UpdateTriggerPos();
                if (IsElemShowing && hasCachePos) UpdatePosition();
                feedBack?.Update();
                break;
        }
    }

    string MakeName()
    {
        if (elementData == null) return "";
        var id = elementData.customId.Length > 0 ? elementData.customId : elementData.elemId;
        return string.Create(CultureInfo.InvariantCulture, $"{elementData.elemOrder:D3}({elementData.elemType}){id}");
    }

    void ReturnRedDot()
    {
        UIRedDotManager.Instance.RecycleDot(redDot);
        redDot = null;
    }

    void ClearComponentReferences() =>
        (rtComp, rawImageComp, imageComp, textComp, textEffectComp, inputFieldComp) = (null, null, null, null, null, null);
}
