using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// A cache of one kind of asset, keyed by path. Each asset is loaded once, reference-counted, and unloaded some time after its
/// last reference is released.
/// </summary>
public abstract class AbstractBaseLab
{
    /// <summary>Seconds in which <see cref="HasJustFailed"/> discourages another attempt.</summary>
    const float RetryPause = 30;

    readonly List<string> toCallBackList = [];
    readonly Dictionary<string, ResLoader> resLoaderDict = [];
    float lastClearTime;

    protected AbstractBaseLab() => LoadController.Instance.RegiestLab(this);

    /// <summary>
    /// Requests an asset and adds a reference, which <see cref="RemoveResRef"/> releases. The game's own code holds assets
    /// through <see cref="AssetLeases"/>, which also reports failures.
    /// </summary>
    /// <param name="callBack">Called synchronously if the asset is already loaded; never called if loading fails.</param>
    /// <param name="isDep">Requests the bundle itself, so that other assets can resolve their references into it.</param>
    /// <param name="depInfo">The asset's dependencies, which are loaded first and released with the asset.</param>
    public void RequestRes(string resName, LoadResFinishDelegate? callBack, bool isDep = false, DependenceInfo? depInfo = null)
    {
        if (GetResLoader(resName) is { LoadState: EDownloadState.fail })
        {
            CustomDebug.LogError($"[资源]资源加载失败. (resPath:{resName})");
        }
        GetOrLoad(resName, isDep, depInfo).AddDelegate(callBack, isDep);
    }

    public void RequestRes(ResRequest req) => RequestRes(req.ResName, req.CallBack, req.IsDependenceRes);

    public void RemoveResRef(string name) => Find(name)?.MinusRefCount();

    /// <summary>Removes an asset from the cache regardless of its reference count.</summary>
    public void RemoveResRefDirectly(string name)
    {
        if (Find(name) is { KeepAlive: false }) Unload(name);
    }

    /// <param name="force">Also unloads unreferenced assets whose keep-alive time has not run out.</param>
    public void ClearUnuseRes(bool force)
    {
        lastClearTime = App.Current.Clock.Time;
        var unused = resLoaderDict.Values.Where(loader => !loader.KeepAlive && loader.CanDestroy(force)).ToArray();
        foreach (var loader in unused) Unload(loader.ResName);
    }

    /// <summary>Reports the assets that have loaded or failed to load, newest request first.</summary>
    public void Update()
    {
        for (var i = toCallBackList.Count - 1; i >= 0; i--)
        {
            var loader = GetResLoader(toCallBackList[i]);
            if (loader is { IsLoading: true }) continue;
            toCallBackList.RemoveAt(i);
            if (loader is { FailedEntry: not null }) loader.ReportFailure();
            else if (loader is { LoadState: EDownloadState.loaded }) loader.CallBack(OnNewResLoaded);
        }
        if (App.Current.Clock.Time - lastClearTime > Config.resProfilseDestoryCheckTime) ClearUnuseRes(false);
    }

    public void Destroy()
    {
        foreach (var loader in resLoaderDict.Values.Where(static loader => loader.CanDestroy(false)).ToArray()) loader.Destroy();
        resLoaderDict.Clear();
    }

    public ResLoader? GetResLoader(string name) => resLoaderDict.GetValueOrDefault(name);

    /// <summary>
    /// True for a while after a failed load. Scenery checks this first: hundreds of objects that share a missing asset would
    /// otherwise each load it again, and log the failure again.
    /// </summary>
    internal bool HasJustFailed(string resName) => GetResLoader(resName) is { LoadState: EDownloadState.fail } failed
        && App.Current.Clock.Time - failed.FailedTime < RetryPause;

    /// <summary>
    /// Returns the asset's entry. Starts a load if the asset is not cached, or if its last load failed. If its file was damaged,
    /// a new one is downloaded.
    /// </summary>
    internal ResLoader GetOrLoad(string resName, bool isDep, DependenceInfo? depInfo)
    {
        var known = GetResLoader(resName);
        // A bundle that opens, but whose main asset can't be read.
        if (known is { LoadState: EDownloadState.finish, IsDamaged: true, RefCount: 0 }) known.Destroy();
        if (known is { LoadState: not (EDownloadState.fail or EDownloadState.destroy) }) return known;
        var loader = new ResLoader(resName, isDep, depInfo) { ReplacesLocalFile = known is { IsDamaged: true } };
        resLoaderDict[resName] = loader;
        toCallBackList.Add(resName);
        loader.StartLoadRes();
        return loader;
    }

    /// <summary>Called before the asset's request callbacks.</summary>
    protected virtual void OnNewResLoaded(string resName, object? obj) { }

    ResLoader? Find(string name)
    {
        if (string.IsNullOrEmpty(name)) return null;
        var loader = GetResLoader(name);
        if (loader == null) CustomDebug.Log($"{name}路径不正确,清除不成功");
        return loader;
    }

    void Unload(string name)
    {
        // The asset may already have been removed as a dependency of another asset.
        if (resLoaderDict.Remove(name, out var loader)) loader.Destroy();
    }
}
