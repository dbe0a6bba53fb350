using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Assets of one kind by their paths. Each is loaded once, counts who holds it, and goes some time after the last one has
/// let it go.
/// </summary>
public abstract class AbstractBaseLab
{
    readonly List<string> toCalLBackList = []; // sic
    readonly Dictionary<string, ResLoader> resLoaderDict = [];
    float lastClearTime;

    protected AbstractBaseLab() => LoadController.Instance.RegiestLab(this);

    /// <summary>Asks for an asset and holds it until <see cref="RemoveResRef"/>.</summary>
    /// <param name="callBack">Called within this call when the asset is there, and never when it can't be loaded.</param>
    /// <param name="isDep">The bundle itself is wanted, so that other assets find what is in it.</param>
    /// <param name="depInfo">What the asset needs; it's loaded first and released with the asset.</param>
    public void RequestRes(string resName, LoadResFinishDelegate? callBack, bool isDep = false, DependenceInfo? depInfo = null)
    {
        if (resLoaderDict.TryGetValue(resName, out var known))
        {
            known.AddDelegate(callBack, isDep);
            return;
        }
        var loader = resLoaderDict[resName] = new ResLoader(resName, isDep, depInfo);
        toCalLBackList.Add(resName);
        loader.AddDelegate(callBack, isDep);
        loader.StartLoadRes();
    }

    public void RequestRes(ResRequest req) => RequestRes(req.ResName, req.CallBack, req.IsDependenceRes);

    public void RemoveResRef(string name) => Find(name)?.MinusRefCount();

    /// <summary>Drops an asset from the cache, whoever holds it.</summary>
    public void RemoveResRefDirectly(string name)
    {
        if (Find(name) is { KeepAlive: false }) Drop(name);
    }

    /// <param name="force">All that nobody holds goes, not only what has waited long enough.</param>
    public void ClearUnuseRes(bool force)
    {
        lastClearTime = App.Current.Clock.Time;
        var unused = resLoaderDict.Values.Where(loader => !loader.KeepAlive && loader.CanDestroy(force)).ToArray();
        foreach (var loader in unused) Drop(loader.ResName);
    }

    /// <summary>Hands out what has arrived, the newest request first.</summary>
    public void Update()
    {
        for (var i = toCalLBackList.Count - 1; i >= 0; i--)
        {
            var loader = GetResLoader(toCalLBackList[i]);
            if (loader is { LoadState: EDownloadState.wait or EDownloadState.downloading }) continue;
            toCalLBackList.RemoveAt(i);
            if (loader is { LoadState: EDownloadState.loaded }) loader.CallBack(OnNewResLoaded);
        }
        if (App.Current.Clock.Time - lastClearTime > Config.resProfilseDestoryCheckTime) ClearUnuseRes(false);
    }

    public void Destroy()
    {
        foreach (var loader in resLoaderDict.Values.Where(static loader => loader.CanDestroy(false)).ToArray()) loader.Destroy();
        resLoaderDict.Clear();
    }

    public ResLoader? GetResLoader(string name) => resLoaderDict.GetValueOrDefault(name);

    /// <summary>Called before all who wait for the asset.</summary>
    protected virtual void OnNewResLoaded(string resName, object? obj) { }

    ResLoader? Find(string name)
    {
        if (string.IsNullOrEmpty(name)) return null;
        var loader = GetResLoader(name);
        if (loader == null) CustomDebug.Log($"{name}路径不正确,清除不成功");
        return loader;
    }

    void Drop(string name)
    {
        // Releasing what one asset needed may have dropped the next one already.
        if (resLoaderDict.Remove(name, out var loader)) loader.Destroy();
    }
}
