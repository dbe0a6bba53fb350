using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A panel: the elements of one description. A full panel has a canvas of its own. One without lies below another element, as
/// the cells of a list do, and hides by hiding its elements. <see cref="UICompInstanceManager"/> makes and reuses panels.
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

    /// <summary>Updates between loading and the first move: whoever asked for the panel fills it meanwhile.</summary>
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
    // What the elements were told last; null when that has to be told anew.
    bool? goActiveStatus;
    int waitFrameCount, waitChildAsynCount;

    /// <param name="callBack">Gets the panel's name, the panel once it is built, and its number.</param>
    /// <param name="asElemIndex">Of the cell that it serves as.</param>
    public UICompInstance(
        string pnlCid, BaseDelegate<string, UICompInstance, int?>? callBack, bool hasSelfCanvas, int? asElemIndex)
    {
        (CustomId, this.hasSelfCanvas, this.asElemIndex) = (pnlCid, hasSelfCanvas, asElemIndex);
        pnlResPath = PathManager.UIGroupConfigInfoPath(pnlCid);
        if (callBack != null) loadFinishCallback.Add((callBack, asElemIndex));
    }

    public string CustomId { get; set; }

    public PanelStatus Status { get; set; } = PanelStatus.Created;

    /// <summary>In seconds of game time.</summary>
    public float RecycleTime { get; set; }

    public bool HasSelfCanvas => hasSelfCanvas;

    public bool IsPanelShowing => isShowing;

    /// <summary>The object above all elements; none before the panel is built.</summary>
    public SceneObject? GameObj => gameObject;

    /// <summary>Of <see cref="GameObj"/>.</summary>
    public Transform? CacheTransform { get; set; }

    /// <summary>Its elements are there.</summary>
    internal bool IsLoaded => Status > PanelStatus.ResLoading;

    /// <summary>Its object went with the one that it hung below.</summary>
    internal bool IsLost => gameObject != null && !gameObject.Exists();

    public void SetStatus(PanelStatus state) => Status = state;

    /// <summary>Called once, after whoever asked for the panel.</summary>
    public void SetAdditionalFinishCallback(BaseDelegate<string> addCallback) => additionalFinishCallback = addCallback;

    /// <summary>Has the description loaded; one that failed is tried again.</summary>
    public void OnStartLoad()
    {
        if (gameObject != null) return;
        Status = PanelStatus.ResLoading;
        var descriptions = ScriptableObjLab.Instance;
        if (isRequested && !descriptions.HasFailed(pnlResPath)) return;
        isRequested = true;
        descriptions.RequestAnew(pnlResPath, OnResLoaded);
    }

    public void OnResLoaded(string name, object? oj)
    {
        if (oj == null || Status == PanelStatus.Destoryed || gameObject != null) return;
        panelData = oj as UIGroupVO;
        if (panelData == null) CustomDebug.LogError($"[资源]界面描述类型错误.(path:{name})");
        else if (UIManager.Instance.HasTemplates) Build(panelData);
    }

    /// <summary>Once a frame while it is in use.</summary>
    public void Update()
    {
        if (gameObject == null)
        {
            // The description came before the templates.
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
        foreach (var element in elemList.ToArray())
        {
            if (toShow) element.Show();
            else element.Hide();
        }
    }

    /// <summary>Puts it away for the next one who asks for a panel of this name.</summary>
    public void Recycle()
    {
        if (Status is PanelStatus.Recycled or PanelStatus.Destoryed) return;
        if (compCanvas != null) compCanvas.Enabled = false;
        foreach (var element in elemList.ToArray()) App.Current.Guard(element.Recycle);
        var wasShowing = Leave();
        RecycleTime = App.Current.Clock.Time;
        Status = PanelStatus.Recycled;
        if (wasShowing) Post(ENotificationInfo.UIPanelHide);
        UICompInstanceManager.Instance.RecycleDirectly(this, toPool: !hasSelfCanvas && asElemIndex != null);
    }

    /// <summary>Gives it to somebody else, hidden and without touch areas.</summary>
    /// <param name="callback">Called at once, or when it is loaded.</param>
    public void ReUse(BaseDelegate<string, UICompInstance, int?>? callback, int? asElemIndex)
    {
        // What was wanted of it while it belonged to nobody is void.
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
        var wasShowing = Leave();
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

    /// <summary>Notes a panel that lies in this one, until this one goes.</summary>
    [ForScripts]
    public void AddChildIns(UICompInstance? compInstance)
    {
        if (compInstance != null) dynaCompInsList.Add(compInstance);
    }

    public override string ToString() => string.IsNullOrEmpty(CustomId)
        ? base.ToString()!
        : $"[UICompInstance:{RuntimeHelpers.GetHashCode(this)}]CustomId({CustomId}), Status({Status})";

    /// <summary>Drops all that belongs to its present user, and answers whether it was showing.</summary>
    bool Leave()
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
        // Nobody wants it any more; it is ready for the next one.
        if (!isInUsed) return;
        Status = PanelStatus.ResLoaded;
        waitFrameCount = EnterDelay;
        ApplyCacheReq();
        SetShowStatus(isShowing);
        TellLoaded();
    }

    void TellLoaded()
    {
        var (waiting, additional) = (loadFinishCallback.ToArray(), additionalFinishCallback);
        loadFinishCallback.Clear();
        additionalFinishCallback = null;
        foreach (var (call, index) in waiting) App.Current.Guard(() => call(CustomId, this, index));
        if (additional != null) App.Current.Guard(() => additional(CustomId));
    }

    void PlayEnterTween()
    {
        // One more than there are, so that it can't be over before all have begun.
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
