using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A panel: the elements built from one description. A full panel has its own canvas. A nested panel, such as a list cell, has
/// none and hides by hiding each element. <see cref="UICompInstanceManager"/> creates and pools panels.
/// </summary>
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
    readonly string pnlResPath;
    readonly List<(BaseDelegate<string, UICompInstance, int?> Call, int? Index)> loadFinishCallback = [];
    readonly List<UICompInstance> dynaCompInsList = [];
    BaseDelegate<string>? additionalFinishCallback;
    UIGroupVO? panelData;
    SceneObject? gameObject;
    Canvas? compCanvas;
    int? asElemIndex;
    bool isRequested, isShowing, isInUsed = true;
    // Visibility last applied to the elements; null forces the next Show or Hide to apply it.
    bool? goActiveStatus;
    int waitFrameCount, waitChildAsynCount;

    /// <param name="callBack">Called once the panel is built, with its name, the panel and the cell index.</param>
    /// <param name="asElemIndex">Cell index, if the panel is a list or queue cell.</param>
    public UICompInstance(
        string pnlCid, BaseDelegate<string, UICompInstance, int?>? callBack, bool hasSelfCanvas, int? asElemIndex)
    {
        (CustomId, this.hasSelfCanvas, this.asElemIndex) = (pnlCid, hasSelfCanvas, asElemIndex);
        pnlResPath = PathManager.UIGroupConfigInfoPath(pnlCid);
        if (callBack != null) loadFinishCallback.Add((callBack, asElemIndex));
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

    /// <summary>True if the panel is built and in use.</summary>
    internal bool IsLoaded => Status > PanelStatus.ResLoading;

    /// <summary>True until the panel is built, as long as its description may still arrive.</summary>
    internal bool IsLoading => Status == PanelStatus.ResLoading && !ScriptableObjLab.Instance.HasFailed(pnlResPath);

    /// <summary>True if the root object was destroyed along with its parent.</summary>
    internal bool IsObjectDestroyed => gameObject != null && !gameObject.Exists();

    public void SetStatus(PanelStatus state) => Status = state;

    /// <summary>Sets a one-shot callback that runs after the requesters' load callbacks.</summary>
    public void SetAdditionalFinishCallback(BaseDelegate<string> addCallback) => additionalFinishCallback = addCallback;

    /// <summary>Starts loading the description, or retries a failed load.</summary>
    public void OnStartLoad()
    {
        if (gameObject != null) return;
        Status = PanelStatus.ResLoading;
        var descriptions = ScriptableObjLab.Instance;
        if (isRequested && !descriptions.HasFailed(pnlResPath)) return;
        isRequested = true;
        descriptions.RequestWithRetry(pnlResPath, OnResLoaded);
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
        for (var i = 0; i < elemList.Count; i++)
        {
            if (toShow) elemList[i].Show();
            else elemList[i].Hide();
        }
    }

    /// <summary>Returns the panel to the pool for the next request with the same name.</summary>
    public void Recycle()
    {
        if (Status is PanelStatus.Recycled or PanelStatus.Destoryed) return;
        if (compCanvas != null) compCanvas.Enabled = false;
        foreach (var element in elemList.ToArray()) App.Current.Guard(element.Recycle);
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
        if (Status == PanelStatus.Recycled) cacheChangeList.Clear();
        (this.asElemIndex, isShowing, isInUsed, goActiveStatus) = (asElemIndex, false, true, null);
        ClearAllViewTrigger();
        if (gameObject == null)
        {
            if (callback != null) loadFinishCallback.Add((callback, asElemIndex));
            OnStartLoad();
            return;
        }
        Status = PanelStatus.ResLoaded;
        waitFrameCount = EnterDelay;
        foreach (var element in elemList.ToArray()) App.Current.Guard(element.OnReuse);
        Hide();
        callback?.Invoke(CustomId, this, asElemIndex);
    }

    public void Destroy()
    {
        if (Status == PanelStatus.Destoryed) return;
        Status = PanelStatus.Destoryed;
        var wasShowing = ClearOwnerState();
        foreach (var element in elemList) App.Current.Guard(element.Destroy);
        elemList.Clear();
        elemDict.Clear();
        buttonElemList.Clear();
        if (gameObject.Exists()) gameObject.Destroy();
        (gameObject, CacheTransform, compCanvas, panelData) = (null, null, null, null);
        if (isRequested) ScriptableObjLab.Instance.RemoveResRef(pnlResPath);
        isRequested = false;
        if (wasShowing && hasSelfCanvas) Post(ENotificationInfo.UIPanelHide);
    }

    public void Reset() { }

    /// <summary>Records a nested panel until this panel is recycled or destroyed.</summary>
    [ForScripts]
    public void AddChildIns(UICompInstance? compInstance)
    {
        if (compInstance != null) dynaCompInsList.Add(compInstance);
    }

    public override string ToString() => string.IsNullOrEmpty(CustomId)
        ? base.ToString()!
        : $"[UICompInstance:{RuntimeHelpers.GetHashCode(this)}]CustomId({CustomId}), Status({Status})";

    /// <summary>Clears the current owner's callbacks, triggers and queued changes. Returns whether the panel was shown.</summary>
    bool ClearOwnerState()
    {
        var wasShowing = isShowing;
        (isShowing, isInUsed, panelOrder) = (false, false, 0);
        ClearAllViewTrigger();
        cacheChangeList.Clear();
        dynaCompInsList.Clear();
        loadFinishCallback.Clear();
        additionalFinishCallback = null;
        return wasShowing;
    }

    void Build(UIGroupVO description)
    {
        elemOrderCount = description.elemOrderCount;
        InitAllElement(description);
        if (hasSelfCanvas) compCanvas = UIRoot.Instance.AddCanvas(gameObject!, PanelOrder);
        // Recycled while loading: the built panel stays in the pool.
        if (!isInUsed) return;
        Status = PanelStatus.ResLoaded;
        waitFrameCount = EnterDelay;
        ApplyCacheReq();
        SetShowStatus(isShowing);
        NotifyLoaded();
    }

    void NotifyLoaded()
    {
        var (waiting, additional) = (loadFinishCallback.ToArray(), additionalFinishCallback);
        loadFinishCallback.Clear();
        additionalFinishCallback = null;
        foreach (var (call, index) in waiting) App.Current.Guard(() => call(CustomId, this, index));
        if (additional != null) App.Current.Guard(() => additional(CustomId));
    }

    void PlayEnterTween()
    {
        // The extra count keeps the total from reaching zero before all tweens have started.
        waitChildAsynCount = elemList.Count + 1;
        foreach (var element in elemList.ToArray())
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
