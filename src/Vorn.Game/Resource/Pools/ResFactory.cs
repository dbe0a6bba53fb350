using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Resource;

/// <summary>
/// Provides engine objects by name. Read-only requests share one object; each changeable request gets its own copy.
/// Recycled objects are pooled for a while and reused, most recent first.
/// </summary>
public class ResFactory<TRes, T> where TRes : Res<T>, new() where T : EngineObject
{
    readonly Dictionary<uint, TRes> resDict = [];
    readonly HashSet<string> missingResources = [];
    readonly List<ResOrder<TRes>> orderList = [];
    readonly Dictionary<string, uint> usingChangelessResDict = [];
    readonly Dictionary<string, List<uint>> usingChangeableResDict = [];
    readonly Dictionary<string, List<uint>> recycleResDict = [];
    float lastResDestroyCheckTime;
    uint resCreatedCount;

    /// <summary>When false, recycling, pool expiry and load timeouts are all disabled.</summary>
    protected bool resShouldRecycle { get; init; } = true;

    /// <summary>Load timeout in seconds. Later requests for a name that has timed out are rejected.</summary>
    protected float maxResLoadTime { get; init; } = 15;

    /// <summary>The minimum time in seconds that a recycled object stays pooled.</summary>
    protected float resDestroyTime { get; init; } = 100;

    /// <summary>Seconds between checks for timeouts and expired objects.</summary>
    protected float resDestroyCheckTime { get; init; } = 60;

    static float Now => App.Current.Clock.Time;

    /// <param name="cb">Called immediately or once the object has loaded; never called if loading fails.</param>
    /// <param name="canChange">Requests a private, modifiable copy.</param>
    public virtual void OrderRes(string resPath, OnResBack<TRes>? cb, bool canChange = false)
    {
        if (cb == null) return;
        var name = GetResNameFromPath(resPath);
        if (missingResources.Contains(name)) LogTimeout(name);
        else if (FindShared(name, canChange) is { } shared) AddRefAndNotify(shared, cb);
        else if (TakeRecycled(name, canChange) is { } recycled) AddRefAndNotify(recycled, cb);
        else if (CopyUsed(name, resPath, canChange) is { } copy) AddRefAndNotify(copy, cb);
        else if (orderList.Find(order => order.OrderName == name) is { } waiting) waiting.Add(cb, canChange);
        else Load(name, resPath, cb, canChange);
    }

    /// <summary>Releases one reference.</summary>
    public virtual void RecycleRes(TRes mat)
    {
        if (!resShouldRecycle || mat.Status == ResStatus.Recycled) return;
        if (!resDict.ContainsKey(mat.UID))
        {
            CustomDebug.LogError($"[资源]资源回收失败，该资源是非管理资源(uid:{mat.UID} name:{mat.Name})");
            return;
        }
        if (--mat.RefCount > 0) return;
        if (mat.Changeable) RemoveFrom(usingChangeableResDict, mat);
        else usingChangelessResDict.Remove(mat.Name);
        AddTo(recycleResDict, mat);
        mat.Recycle();
    }

    public virtual void OnResLoaded(string resFullName, object? oj)
    {
        if (oj is not T loaded)
        {
            CustomDebug.LogError($"[资源]资源加载不成功(name:{resFullName})");
            return;
        }
        var name = GetResNameFromPath(resFullName);
        foreach (var order in orderList.FindAll(order => order.OrderName == name))
        {
            orderList.Remove(order);
            Deliver(order, loaded);
            ClearAssetBundle(order.OrderPath);
        }
    }

    /// <summary>Called every frame by the factory's owner.</summary>
    public void Update()
    {
        if (!resShouldRecycle || Now - lastResDestroyCheckTime < resDestroyCheckTime) return;
        lastResDestroyCheckTime = Now;
        foreach (var order in orderList.FindAll(order => order.OrderTime + maxResLoadTime < Now))
        {
            orderList.Remove(order);
            missingResources.Add(order.OrderName);
            LogTimeout(order.OrderName);
        }
        // Destroy only the oldest object of each name, to spread the work over time.
        var oldest = recycleResDict.Values.Select(pooled => resDict[pooled[0]]);
        foreach (var res in oldest.Where(res => res.RecycleTime + resDestroyTime < Now).ToArray()) DestroyRes(res);
    }

    /// <summary>Clears all state, so names that timed out can be requested again.</summary>
    public virtual void Reset()
    {
        foreach (var res in resDict.Values) res.Destory();
        resDict.Clear();
        missingResources.Clear();
        orderList.Clear();
        usingChangelessResDict.Clear();
        usingChangeableResDict.Clear();
        recycleResDict.Clear();
        resCreatedCount = 0;
    }

    public virtual void Destroy() => Reset();

    protected virtual void SendReqToLab(ResRequest req) => ScriptableObjLab.Instance.RequestRes(req);

    /// <summary>Removes the object from its asset cache once it has been delivered.</summary>
    protected virtual void ClearAssetBundle(string resPath) => ScriptableObjLab.Instance.RemoveResRefDirectly(resPath);

    static string GetResNameFromPath(string resPath) => Path.GetFileNameWithoutExtension(resPath.Replace('\\', '/'));

    static T Copy(T original) => (T)(EngineObject)(original switch
    {
        Material material => new Material(material),
        Texture2D texture => texture.Copy(),
        _ => throw new NotSupportedException($"A {typeof(T).Name} can't be copied for a changeable request."),
    });

    static void AddRefAndNotify(TRes res, OnResBack<TRes> cb)
    {
        res.RefCount++;
        App.Current.Guard(() => cb(res));
    }

    static void AddTo(Dictionary<string, List<uint>> byName, TRes res)
    {
        if (!byName.TryGetValue(res.Name, out var uids)) byName[res.Name] = uids = [];
        uids.Add(res.UID);
    }

    static void RemoveFrom(Dictionary<string, List<uint>> byName, TRes res)
    {
        if (byName.TryGetValue(res.Name, out var uids) && uids.Remove(res.UID) && uids.Count == 0) byName.Remove(res.Name);
    }

    void LogTimeout(string name) => CustomDebug.LogError($"[资源]资源加载超时！(name:{name} time:{maxResLoadTime}秒)");

    TRes? FindShared(string name, bool canChange) =>
        !canChange && usingChangelessResDict.TryGetValue(name, out var uid) ? resDict[uid] : null;

    /// <summary>A pooled object can be reused as either shared or changeable, whichever it was before.</summary>
    TRes? TakeRecycled(string name, bool canChange)
    {
        if (!recycleResDict.TryGetValue(name, out var pooled)) return null;
        var res = resDict[pooled[^1]];
        RemoveFrom(recycleResDict, res);
        res.Reset();
        res.Changeable = canChange;
        MarkInUse(res);
        return res;
    }

    TRes? CopyUsed(string name, string path, bool canChange) =>
        canChange && usingChangeableResDict.TryGetValue(name, out var used)
            ? CreateRes(name, path, Copy(resDict[used[0]].Value!), canChange)
            : null;

    void Load(string name, string path, OnResBack<TRes> cb, bool canChange)
    {
        var order = new ResOrder<TRes>(name, path);
        order.Add(cb, canChange);
        orderList.Add(order);
        SendReqToLab(new ResRequest(path, OnResLoaded));
    }

    void Deliver(ResOrder<TRes> order, T loaded)
    {
        foreach (var callBack in order.ChangeableCallBackList)
        {
            AddRefAndNotify(CreateRes(order.OrderName, order.OrderPath, Copy(loaded), true), callBack);
        }
        if (order.ChangelessCallBackList.Count == 0) return;
        var shared = CreateRes(order.OrderName, order.OrderPath, loaded, false);
        foreach (var callBack in order.ChangelessCallBackList) AddRefAndNotify(shared, callBack);
    }

    TRes CreateRes(string name, string path, T value, bool canChange)
    {
        var res = new TRes { UID = CreateNextResUID(), Name = name, Path = path, Value = value, Changeable = canChange };
        res.Reset();
        resDict.Add(res.UID, res);
        MarkInUse(res);
        return res;
    }

    void MarkInUse(TRes res)
    {
        if (res.Changeable) AddTo(usingChangeableResDict, res);
        else usingChangelessResDict[res.Name] = res.UID;
    }

    void DestroyRes(TRes res)
    {
        resDict.Remove(res.UID);
        RemoveFrom(recycleResDict, res);
        res.Destory();
    }

    uint CreateNextResUID()
    {
        while (resDict.ContainsKey(resCreatedCount)) resCreatedCount++;
        return resCreatedCount;
    }
}
