using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// An element of a panel: the base of all kinds, and by itself one that only holds others.
/// </summary>
/// <remarks>
/// <para>
/// <b>Life.</b> The panel makes it from a template, says where it hangs, and calls <see cref="ReadElemData"/>. Two updates later
/// <see cref="PlayEnterTween"/> lets it come in, and with <see cref="OnFinishReadElemData"/> it is ready. From then on it is
/// shown, hidden, put away (<see cref="Recycle"/>), taken out again (<see cref="OnReuse"/>) and in the end destroyed.
/// <see cref="Status"/> tells where it stands.
/// </para>
/// <para>
/// <b>A new kind</b> derives from it, overrides what it does otherwise and calls the base in each method that it overrides. It
/// gets its line in <see cref="ElementKinds"/>. It finds its graphics in <see cref="imageComp"/> and the others when
/// ReadElemData has run, and they are none before and after its life, so it asks each time.
/// </para>
/// <para>
/// <b>Hidden</b> means moved far to the upper right, not switched off. <see cref="cacheData"/> keeps where it belongs. In a
/// panel with a canvas of its own, <see cref="OnActuallyShow"/> and <see cref="OnActuallyHide"/> tell when it is really seen.
/// </para>
/// <para>
/// <b>Touches</b> come through its <see cref="ViewTrigger"/>: first to <see cref="OnPressDown"/>, <see cref="OnMove"/>,
/// <see cref="OnReleaseUp"/> or <see cref="OnCancel"/> here, then to whoever registered with the panel.
/// </para>
/// <para>
/// <b>Files.</b> Reading: description to graphics. Layout: place, size, turn. Tweens. Graphics: colour, text, sprites,
/// materials, fonts. Effects.
/// </para>
/// </remarks>
public partial class UIComponent : Component
{
    /// <summary>The state in which an element is grey.</summary>
    public const int STATE_GRAY = -1;

    /// <summary>What descriptions call having no material.</summary>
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

    /// <summary>Its place counts from its anchors in the parent; else it is one of the screen.</summary>
    public bool UseAnchorPosition { get; set; }

    /// <summary>It isn't hidden itself; see <see cref="IsActuallyShowing"/>.</summary>
    public bool IsElemShowing { get; set; }

    public UICompInstance? UiPanel { get; set; }

    public ElementStatus Status { get; set; } = ElementStatus.Created;

    /// <summary>How deep it hangs in the panel: 1 right below it.</summary>
    public uint Layer { get; set; } = 1;

    /// <summary>Neither it nor the panel is hidden.</summary>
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

    /// <summary>What the object is called, and what the log calls the element.</summary>
    public string ElementName => string.IsNullOrEmpty(elementName) ? elementName = MakeName() : elementName;

    /// <summary>Its description, once it has one.</summary>
    protected internal ElementData Data => elementData ?? throw new InvalidOperationException("This element has no description.");

    protected bool HasData => elementData != null;

    /// <summary>The panel lies in another one, and no canvas tells the element what is seen of it.</summary>
    bool IsInSubPanel => UiPanel is { HasSelfCanvas: false };

    /// <summary>What its description says of a state; mostly one or none.</summary>
    protected List<ElemPresetData> PresetsOf(int state) =>
        elementData?.presetDataList.FindAll(preset => preset.presetId == state) ?? [];

    /// <summary>Sets what it is, before it is read.</summary>
    internal void Describe(ElementData data)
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

    /// <summary>Reads the same description again.</summary>
    [ForScripts]
    public virtual void OnReuse()
    {
        if (hasReadElemData) ReadElemData(null, null);
    }

    /// <summary>Keeps its graphics and what they show, and lets go of the rest.</summary>
    public virtual void Recycle()
    {
        if (Status < ElementStatus.Created) return;
        Status = ElementStatus.Recycled;
        // The panel's canvas went off while the panel still counted as shown, so nothing else has told it.
        lastActuallyShowState = false;
        ClearEffect();
        StopSingleEffect();
        ReturnRedDot();
    }

    /// <summary>Forgets what reading has found. Comes before it reads another description.</summary>
    public virtual void ClearData()
    {
        hasReadElemData = hasCachePos = finishReadElemData = UseAnchorPosition = false;
        viewTrigger = null;
        sprite.Forget();
        ForgetGraphics();
    }

    /// <summary>Gives all resources back. The object goes with the panel's.</summary>
    [ForScripts]
    public new virtual void Destroy()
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
        ForgetGraphics();
    }

    /// <summary>The element is ready: it takes touches and shows effects, if it is seen.</summary>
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

    /// <summary>Has it show a state that its description knows. Here, it's grey in one and not in the others.</summary>
    [ForScripts]
    public virtual void SetChangeState(int state) => SetGray(state == STATE_GRAY);

    /// <summary>Shows a red dot with a count in it, or without one for 0.</summary>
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

    /// <summary>Takes over what has changed of the panel.</summary>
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

    void ForgetGraphics() =>
        (rtComp, rawImageComp, imageComp, textComp, textEffectComp, inputFieldComp) = (null, null, null, null, null, null);
}
