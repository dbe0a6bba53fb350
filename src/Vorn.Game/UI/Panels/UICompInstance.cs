using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A panel: the elements built from one description. A full panel has its own canvas. A nested panel, such as a list cell, has
/// none and hides by hiding each element. <see cref="UICompInstanceManager"/> creates and pools panels.
/// </summary>
/// <remarks>
/// This class owns the lifecycle and the panel-wide placement. The other state belongs to <see cref="PanelLoader"/>,
/// <see cref="PanelElements"/>, <see cref="PanelTriggers"/> and <see cref="PendingChanges"/>. UICompInstance.Elements.cs and
/// UICompInstance.Setters.cs contain the API that addresses elements by id, and declare no fields.
/// </remarks>
public sealed partial class UICompInstance
{
    public enum PanelStatus
    {
        Destoryed, // sic
        Recycled,
        Created,
        ResLoading,
        ResLoaded,
        LogicInited,
        Normal,
        TweenPlaying,
    }

    /// <summary>Updates between loading and the enter tweens, which gives the requester time to fill the panel.</summary>
    const int EnterDelay = 2;

    readonly bool hasSelfCanvas;
    readonly PanelLoader loader;
    readonly PanelElements elements = new();
    readonly PanelTriggers triggers = new();
    readonly PendingChanges pendingChanges = new();
    readonly List<UICompInstance> dynaCompInsList = [];
    UIGroupVO? panelData;
    SceneObject? gameObject;
    Canvas? compCanvas;
    Transform? parentTrans;
    // Overrides the description's sorting order unless 0.
    int panelOrder;
    int? asElemIndex;
    bool isShowing, isInUse = true;
    // Visibility last applied to the elements; null forces the next Show or Hide to apply it.
    bool? goActiveStatus;
    int waitFrameCount, waitChildAsynCount;

    /// <param name="callBack">Called once the panel is built, with its name, the panel and the cell index.</param>
    /// <param name="asElemIndex">Cell index, if the panel is a list or queue cell.</param>
    public UICompInstance(
        string pnlCid, BaseDelegate<string, UICompInstance, int?>? callBack, bool hasSelfCanvas, int? asElemIndex)
    {
        CustomId = pnlCid;
        this.hasSelfCanvas = hasSelfCanvas;
        this.asElemIndex = asElemIndex;
        loader = new PanelLoader(PathManager.UIGroupConfigInfoPath(pnlCid));
        CallWhenBuilt(callBack, asElemIndex);
    }

    public string CustomId { get; set; }

    public PanelStatus Status { get; set; } = PanelStatus.Created;

    /// <summary>Game time in seconds at which the panel was recycled.</summary>
    public float RecycleTime { get; set; }

    public bool HasSelfCanvas => hasSelfCanvas;

    public bool IsPanelShowing => isShowing;

    /// <summary>Root object of the elements; null until the panel is built.</summary>
    public SceneObject? GameObj => gameObject;

    /// <summary>The transform of <see cref="GameObj"/>.</summary>
    public Transform? CacheTransform { get; set; }

    /// <summary>Offset applied to the elements of a full panel.</summary>
    public Vector3 PanelPosition { get; set; }

    public Vector3 PanelScale { get; set; } = Vector3.One;

    public Color PanelColor { get; set; } = Color.White;

    /// <summary>Clip rectangle for effects; all zero disables clipping.</summary>
    public Rect PanelArea
    {
        get;
        set
        {
            field = value;
            SetEffectRect();
        }
    }

    /// <summary>Sorting order; higher values are drawn on top.</summary>
    public int PanelOrder => panelOrder != 0 ? panelOrder : panelData?.panelOrder ?? 0;

    /// <summary>True if the panel is built and in use.</summary>
    internal bool IsLoaded => Status > PanelStatus.ResLoading;

    /// <summary>True until the panel is built, as long as its description may still arrive.</summary>
    internal bool IsLoading => Status == PanelStatus.ResLoading && !loader.HasFailed;

    /// <summary>True if the root object was destroyed along with its parent.</summary>
    internal bool IsObjectDestroyed => gameObject != null && !gameObject.Exists();

    public void SetStatus(PanelStatus state) => Status = state;

    /// <summary>Sets a one-shot callback that runs after the requesters' load callbacks.</summary>
    public void SetAdditionalFinishCallback(BaseDelegate<string> addCallback) =>
        loader.additionalFinishCallback = () => addCallback(CustomId);

    /// <summary>Starts loading the description, or retries a failed load.</summary>
    public void OnStartLoad()
    {
        if (gameObject != null) return;
        Status = PanelStatus.ResLoading;
        loader.Request(OnResLoaded);
    }

    public void OnResLoaded(string name, object? oj)
    {
        if (oj == null || Status == PanelStatus.Destoryed || gameObject != null) return;
        panelData = oj as UIGroupVO;
        if (panelData == null) CustomDebug.LogError($"[资源]界面描述类型错误.(path:{name})");
        else if (UIManager.Instance.HasTemplates) Build(panelData);
    }

    /// <summary>Called every frame while the panel is in use.</summary>
    public void Update()
    {
        if (gameObject == null)
        {
            // The description may have loaded before the templates.
            if (panelData != null && UIManager.Instance.HasTemplates) Build(panelData);
        }
        else if (waitFrameCount > 0)
        {
            waitFrameCount--;
        }
        else if (Status == PanelStatus.ResLoaded)
        {
            Status = PanelStatus.LogicInited;
            PlayEnterTween();
        }
    }

    [ForScripts]
    public void Show()
    {
        isShowing = true;
        if (IsLoaded && goActiveStatus != true) SetShowStatus(true);
    }

    [ForScripts]
    public void Hide()
    {
        isShowing = false;
        if (IsLoaded && goActiveStatus != false) SetShowStatus(false);
    }

    public void SetShowStatus(bool toShow)
    {
        goActiveStatus = toShow;
        if (compCanvas != null)
        {
            compCanvas.Enabled = toShow;
            Post(toShow ? ENotificationInfo.UIPanelShow : ENotificationInfo.UIPanelHide);
            return;
        }
        for (var i = 0; i < elements.All.Count; i++)
        {
            if (toShow) elements.All[i].Show();
            else elements.All[i].Hide();
        }
    }

    /// <summary>Returns the panel to the pool for the next request with the same name.</summary>
    public void Recycle()
    {
        if (Status is PanelStatus.Recycled or PanelStatus.Destoryed) return;
        if (compCanvas != null) compCanvas.Enabled = false;
        foreach (var element in elements.ToArray()) App.Current.Guard(element.Recycle);
        var wasShowing = ClearOwnerState();
        RecycleTime = App.Current.Clock.Time;
        Status = PanelStatus.Recycled;
        if (wasShowing) Post(ENotificationInfo.UIPanelHide);
        UICompInstanceManager.Instance.RecycleDirectly(this, toPool: !hasSelfCanvas && asElemIndex != null);
    }

    /// <summary>Resets the panel for a new owner: hidden and without touch areas.</summary>
    /// <param name="callback">Called when the panel has loaded; immediately if it already has.</param>
    public void ReUse(BaseDelegate<string, UICompInstance, int?>? callback, int? asElemIndex)
    {
        // Discard changes that were queued while the panel was in the pool.
        if (Status == PanelStatus.Recycled) pendingChanges.Clear();
        this.asElemIndex = asElemIndex;
        isShowing = false;
        isInUse = true;
        goActiveStatus = null;

        ClearAllViewTrigger();
        ResetPanelProperties();
        if (gameObject == null)
        {
            CallWhenBuilt(callback, asElemIndex);
            OnStartLoad();
            return;
        }
        Status = PanelStatus.ResLoaded;
        waitFrameCount = EnterDelay;
        foreach (var element in elements.ToArray()) App.Current.Guard(element.OnReuse);
        Hide();
        callback?.Invoke(CustomId, this, asElemIndex);
    }

    public void Destroy()
    {
        if (Status == PanelStatus.Destoryed) return;
        Status = PanelStatus.Destoryed;
        var wasShowing = ClearOwnerState();
        elements.DestroyAll();
        if (gameObject.Exists()) gameObject.Destroy();
        gameObject = null;
        CacheTransform = null;
        compCanvas = null;
        panelData = null;

        loader.Release();
        if (wasShowing && hasSelfCanvas) Post(ENotificationInfo.UIPanelHide);
    }

    public void Reset() { }

    /// <summary>Records a nested panel until this panel is recycled or destroyed.</summary>
    [ForScripts]
    public void AddChildIns(UICompInstance? compInstance)
    {
        if (compInstance != null) dynaCompInsList.Add(compInstance);
    }

    [ForScripts]
    public void SetGOPos(Vector2 pos)
    {
        if (Postpone(CompChangeReq.SetGOPos(pos))) return;
        if (hasSelfCanvas)
        {
            PanelPosition = new Vector3(pos, 0);
            foreach (var element in elements) element.UpdatePosition();
        }
        else if (gameObject.Exists())
        {
            gameObject.Transform.Position = new Vector3(GetPositionRelatedToEnableParent(new Vector3(pos, 0)), 0);
        }
    }

    [ForScripts]
    public Vector2 GetGOPos() => gameObject.Exists() ? gameObject.Transform.Position.Xy() : Vector2.Zero;

    /// <summary>Only affects a nested panel that has finished loading.</summary>
    [ForScripts]
    public void SetLocalPosition(Vector2 pos)
    {
        if (!hasSelfCanvas && gameObject.Exists()) gameObject.Transform.LocalPosition = new Vector3(pos, 0);
    }

    public void SetOffsetPos(Vector2 pos) => _ = pos;

    /// <summary>Subtracts the off-screen offset from a position if the parent is currently hidden.</summary>
    public Vector2 GetPositionRelatedToEnableParent(Vector3 originPos)
    {
        var isParentHidden = parentTrans?.Object.Exists() == true && parentTrans.Position.X >= UIManager.UI_SHOW_HIDE_DETAL.X;
        return originPos.Xy() - (isParentHidden ? UIManager.UI_SHOW_HIDE_DETAL : Vector2.Zero);
    }

    [ForScripts]
    public void SetParent(Transform? parent)
    {
        if (Postpone(CompChangeReq.SetParent(parent))) return;
        parentTrans = parent;
        if (!gameObject.Exists()) return;
        gameObject.Transform.SetParent(parent);
        gameObject.Transform.LocalScale = Vector3.One;
    }

    [ForScripts]
    public void SetCanvasSortingOrder(int CanvasDepth)
    {
        panelOrder = CanvasDepth;
        foreach (var element in elements) element.SetCompEffectOrder(CanvasDepth + 1);
        if (compCanvas != null) compCanvas.SortingOrder = CanvasDepth;
    }

    [ForScripts]
    public void ChangeCanvasCamer(UIRoot.ECameraType type) // sic
    {
        if (compCanvas != null) UIRoot.Instance.SetCameraType(type, compCanvas);
    }

    public void SetEffectRect()
    {
        foreach (var element in elements) element.UpdateDynDfffectArea();
    }

    public void ChangeEffectShow(bool toShow)
    {
        foreach (var element in elements)
        {
            if (toShow) element.EffectActive();
            else element.EffectDeactive();
        }
    }

    public void ChangeLanguage()
    {
        foreach (var element in elements) element.RereadTextCompText();
    }

    public override string ToString() => string.IsNullOrEmpty(CustomId)
        ? base.ToString()!
        : $"[UICompInstance:{RuntimeHelpers.GetHashCode(this)}]CustomId({CustomId}), Status({Status})";

    /// <summary>Clears the current owner's callbacks, triggers and queued changes. Returns whether the panel was shown.</summary>
    bool ClearOwnerState()
    {
        var wasShowing = isShowing;
        isShowing = false;
        isInUse = false;
        panelOrder = 0;
        ClearAllViewTrigger();
        pendingChanges.Clear();
        dynaCompInsList.Clear();
        loader.ClearCallbacks();
        return wasShowing;
    }

    void ResetPanelProperties()
    {
        PanelPosition = Vector3.Zero;
        PanelScale = Vector3.One;
        PanelColor = Color.White;
        PanelArea = default;
        panelOrder = 0;
        if (compCanvas == null) return;
        compCanvas.SortingOrder = PanelOrder;
        compCanvas.Camera = UIRoot.Instance.UICam;
    }

    void Build(UIGroupVO description)
    {
        InitAllElement(description);
        if (hasSelfCanvas) compCanvas = UIRoot.Instance.AddCanvas(gameObject!, PanelOrder);
        // Recycled while loading: the built panel stays in the pool.
        if (!isInUse) return;
        Status = PanelStatus.ResLoaded;
        waitFrameCount = EnterDelay;
        ApplyCacheReq();
        SetShowStatus(isShowing);
        loader.RunCallbacks();
    }

    void InitAllElement(UIGroupVO description)
    {
        elements.AddAll(description, CustomId);
        gameObject = App.Current.World.Create(CustomId);
        CacheTransform = gameObject.Transform;
        foreach (var element in elements.ToArray()) App.Current.Guard(() => InitElement(element));
        // Set the sibling indices again: attaching later elements may have shifted earlier elements.
        foreach (var element in elements) element.Transform.SiblingIndex = element.Data.elemOrder;
        UIRoot.Instance.AddUIChild(gameObject);
    }

    /// <summary>Positions are in screen space for direct children of a full panel, and anchored otherwise.</summary>
    void InitElement(UIComponent element)
    {
        var parent = elements.Attach(element, gameObject!.Transform, CustomId);
        element.Layer = parent == null ? 1 : parent.Layer + 1;
        element.UiPanel = this;
        element.ReadElemData(element.Data, useAnchorPosition: parent != null || !hasSelfCanvas);
    }

    void CallWhenBuilt(BaseDelegate<string, UICompInstance, int?>? callback, int? cellIndex)
    {
        if (callback != null) loader.AddCallback(() => callback(CustomId, this, cellIndex));
    }

    void PlayEnterTween()
    {
        // The extra count keeps the total from reaching zero before all tweens have started.
        waitChildAsynCount = elements.All.Count + 1;
        foreach (var element in elements.ToArray())
        {
            App.Current.Guard(() =>
            {
                if (!element.PlayEnterTween(OnChildrenTweenEnd)) OnChildrenTweenEnd();
            });
        }
        OnChildrenTweenEnd();
        if (waitChildAsynCount > 0) Status = PanelStatus.TweenPlaying;
    }

    void OnChildrenTweenEnd()
    {
        if (--waitChildAsynCount != 0) return;
        Status = PanelStatus.Normal;
        if (CustomId == "bg") NotificationManager.Instance.PostCommand(NoticeCommand.FULL_SCREEN_UI_OPEN);
    }

    void Post(ENotificationInfo notice) => NotificationManager.Instance.PostMessage(notice, CustomId);
}
