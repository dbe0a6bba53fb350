using System.Numerics;
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One pooled effect. It is usable at once: position, sorting order and clip area are cached until its template has loaded.
/// </summary>
public sealed class EffectRes
{
    /// <summary>The world z of UI effects.</summary>
    internal const float UIDepth = 25;

    /// <summary>Seconds. A delay up to this is no delay, and a run time up to this is endless.</summary>
    const float NoTime = 0.01f;

    readonly AssetLeases assets;
    bool cacheShow = true;

    /// <summary>Game time of instantiation or of the last reuse; the delay and the run time count from it.</summary>
    float loadedTime;

    Vector4 worldArea;
    int? cacheSortingOrder;
    Vector3 cachePos;
    EffectVisual? visual;
    BaseDelegate<int, string>? effectPlayingCallBack;

    internal EffectRes(uint uid, int id, string name, Transform root)
    {
        UID = uid;
        ID = id;
        Name = name;
        assets = new AssetLeases(failed: null, LogFailure);
        ParnentGameObject = App.Current.World.Create($"Effect{uid}_{name}", root);
        CreateTime = Now;
        Status = EffectStatus.Created;
    }

    internal EffectRes(uint uid, UIFxECont row, Transform root) : this(uid, (int)row.id, row.fx_cn_a ?? "", root)
    {
        PlayDelayTime = row.delay;
        PlayLastTime = row.duration;
        cachePos = new Vector3(FxTable.ChangeInfoToPos(row, null, null), UIDepth);
        cacheSortingOrder = (int)row.level;
        DontClearLeaveScene = row.notRecycle == 1;
        cacheShow = row.delay < NoTime;
    }

    public enum EffectType
    {
        UI,

        /// <summary>Belongs to one dungeon.</summary>
        Scene,
        Actor,
    }

    public enum EffectStatus
    {
        Destoryed, // sic
        Created,
        ResLoadingInfo,
        ResLoadingPrefab,

        /// <summary>Instantiated, but not shown yet.</summary>
        ResLoaded,
        Playing,

        /// <summary>Hidden, but still in use.</summary>
        Stop,
        Recycled,
    }

    /// <summary>The effect is parented to a UI element.</summary>
    public bool IsDynamic { get; set; }

    /// <summary>The effect survives a dungeon change that closely follows its recycling.</summary>
    public bool DontClearLeaveScene { get; }

    public float? CreateTime { get; }

    /// <summary>Seconds from instantiation or reuse until the effect is shown.</summary>
    public float PlayDelayTime { get; set; }

    /// <summary>Seconds that the effect plays after its delay; 0 or less is endless.</summary>
    public float PlayLastTime { get; set; }

    /// <summary>Null while the effect is in use.</summary>
    public float? RecycleTime { get; private set; }

    /// <summary>The key for reuse: a UI effect table id, or a negative id for an effect requested by name.</summary>
    public int ID { get; }

    public int DupID { get; set; }

    public uint UID { get; }

    public string Name { get; }

    /// <summary>The requester's importance level. Stored only.</summary>
    public int LOD { get; set; }

    /// <summary>The object that requesters move and re-parent; the instantiated template is its child.</summary>
    public SceneObject ParnentGameObject { get; } // sic

    public EffectStatus Status { get; private set; }

    public EffectType Type { get; set; }

    public bool IsMainUIEffect { get; set; }

    /// <summary>The instantiated template exists.</summary>
    public bool ReallyActive => visual is { Exists: true };

    /// <summary>Distinguishes one use of the effect from the next; see <see cref="EffectLease"/>.</summary>
    internal int RecycleCount { get; private set; }

    internal bool IsLoaded => Status >= EffectStatus.ResLoaded;

    /// <summary>
    /// An effect that has failed to load has nothing to wait for; an endless one still ends only when it is stopped.
    /// </summary>
    internal bool HasRunOut => PlayLastTime > NoTime
        && (assets.HasFailed || (Status == EffectStatus.Playing && Now > loadedTime + PlayDelayTime + PlayLastTime));

    static float Now => App.Current.Clock.Time;

    /// <summary>Null once the parent object is destroyed, which also happens together with an object it is parented to.</summary>
    Transform? parentTransform => ParnentGameObject.Exists() ? ParnentGameObject.Transform : null;

    public void SetPosition(Vector3 pos)
    {
        cachePos = pos;
        parentTransform?.Position = pos;
    }

    /// <summary>A coordinate that is null keeps the value that was set last.</summary>
    public void SetPosition(float? x, float? y) => SetPosition(CachedWith(x, y));

    /// <inheritdoc cref="SetPosition(float?, float?)"/>
    public void SetLocalPosition(float? x, float? y)
    {
        cachePos = CachedWith(x, y);
        parentTransform?.LocalPosition = cachePos;
    }

    public void SetScale(float scale) => SetScale(new Vector3(scale));

    public void SetScale(Vector3 scale) => parentTransform?.LocalScale = scale;

    public void SetRotation(Quaternion rotation) => parentTransform?.Rotation = rotation;

    public void SetParent(Transform? parent) => parentTransform?.SetParent(parent);

    /// <param name="toShow">Null applies the value that was set last.</param>
    public void SetShow(bool? toShow = null)
    {
        cacheShow = toShow ?? cacheShow;
        if (!ReallyActive || !IsLoaded) return;
        if (cacheShow) visual!.Show();
        else visual!.Hide();
        Status = cacheShow ? EffectStatus.Playing : EffectStatus.Stop;
    }

    /// <summary>Sets the sorting order among the canvases.</summary>
    /// <param name="order">Null applies the value that was set last, if any.</param>
    public void SetUIFXDepth(int? order = null)
    {
        cacheSortingOrder = order ?? cacheSortingOrder;
        if (cacheSortingOrder is { } cached) visual?.SetSortingOrder(cached);
    }

    /// <summary>Sets the clip rectangle, in pixels. All instances of one template share it, as they share materials.</summary>
    /// <param name="area">Null applies the value that was set last; all zero disables clipping.</param>
    public void SetArea(Rect? area = null)
    {
        if (area is { } rect) worldArea = new Vector4(rect.X, rect.Y, rect.Right, rect.Top);
        visual?.SetArea(worldArea);
    }

    /// <param name="callBack">Receives <see cref="ID"/> and <see cref="Name"/> when the template is instantiated.</param>
    public void SetPlayingCallBack(BaseDelegate<int, string>? callBack) => effectPlayingCallBack = callBack;

    /// <summary>Requests the info record, then the template. Cached assets arrive within this call.</summary>
    internal void LoadRes()
    {
        Status = EffectStatus.ResLoadingInfo;
        assets.Request<FxAndDepSO>(ScriptableObjLab.Instance, PathManager.EffectResInfoPath(Name), OnInfoLoaded);
    }

    /// <summary>Prepares a recycled effect for its next user.</summary>
    /// <param name="delay">Null keeps the delay of the previous use.</param>
    internal void Reset(float? delay)
    {
        PlayDelayTime = delay ?? PlayDelayTime;
        RecycleTime = null;
        Begin();
    }

    internal void ShowWhenDue()
    {
        if (Status == EffectStatus.ResLoaded && PlayDelayTime > NoTime && Now > loadedTime + PlayDelayTime) SetShow(true);
    }

    internal void NotifyPlaying() => effectPlayingCallBack?.Invoke(ID, Name);

    internal void Recycle(EffectRoots roots)
    {
        SetShow(false);
        if (IsDynamic) SetParent(roots.effectRootTransform);
        if (IsMainUIEffect) SetParent(roots.mainUIEffectRootTransform);
        IsDynamic = false;
        IsMainUIEffect = false;
        // The callback belongs to this use; the next user must not trigger it.
        worldArea = default;
        effectPlayingCallBack = null;
        RecycleTime = Now;
        Status = EffectStatus.Recycled;
        RecycleCount++;
    }

    internal void Destroy()
    {
        effectPlayingCallBack = null;
        visual = null;
        if (ParnentGameObject.Exists()) ParnentGameObject.Destroy();
        assets.Release();
        Status = EffectStatus.Destoryed;
    }

    Vector3 CachedWith(float? x, float? y) => new(x ?? cachePos.X, y ?? cachePos.Y, cachePos.Z);

    void LogFailure(string path) => CustomDebug.LogError(Status == EffectStatus.ResLoadingInfo
        ? $"[资源加载]特效信息加载失败(path:{path})"
        : $"[资源加载]特效Prefab组装不成功(name:{path})");

    void OnInfoLoaded(FxAndDepSO info)
    {
        Status = EffectStatus.ResLoadingPrefab;
        var dependencies = new DependenceInfo();
        dependencies.SetPrefabInfo(info.prefabAndDependRes);
        assets.Request<SceneObject>(PrefabLab.Instance, dependencies.resPath, OnPrefabLoaded, dependencies);
    }

    void OnPrefabLoaded(SceneObject template)
    {
        // Without its parent object the copy would stay in the scene for ever.
        if (parentTransform is not { } parent) return;
        visual = new EffectVisual(template, parent);
        SetUIFXDepth();
        Begin();
        NotifyPlaying();
    }

    void Begin()
    {
        loadedTime = Now;
        Status = EffectStatus.ResLoaded;
        SetArea();
        if (PlayDelayTime <= NoTime) SetShow(true);
    }
}
