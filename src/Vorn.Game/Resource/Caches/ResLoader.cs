using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One cache entry: tracks an asset from its first request until it is unloaded.</summary>
/// <param name="isDep">True if it was first requested as a dependency of another asset.</param>
/// <param name="depInfo">Dependencies to load first.</param>
public sealed class ResLoader(string resName, bool isDep, DependenceInfo? depInfo)
{
    readonly List<(LoadResFinishDelegate? CallBack, bool IsDep)> waiting = [];
    AssetBundleLoadHelper? job;
    Bundle? ab;
    EngineObject? asset;
    int refCount;

    /// <summary>Raised instead of the callbacks, with <see cref="FailedEntry"/>.</summary>
    internal event Action<ResLoader>? Failed;

    /// <summary>Shaders are few and slow to compile, so they are never unloaded.</summary>
    public bool KeepAlive { get; } = resName.Contains("shader");

    public int CreatedFrame { get; } = App.Current.Clock.Frame;

    /// <summary>Game time in seconds at which the last reference was released; 0 while referenced.</summary>
    public float RecyledTime { get; private set; } // sic

    public string ResName => resName;

    /// <summary>The first asset of its bundle or, for a dependency, the bundle.</summary>
    public object? ResObj { get; private set; }

    public EDownloadState LoadState { get; private set; }

    public DependenceInfo? DepInfo => depInfo;

    /// <summary>Why the asset won't load: this entry, or the dependency that failed. Null unless the load has failed.</summary>
    internal ResLoader? FailedEntry { get; private set; }

    /// <summary>In seconds of game time.</summary>
    internal float FailedTime { get; private set; }

    /// <summary>True if the log names this asset as missing or broken.</summary>
    internal bool HasLoggedFailure { get; set; }

    /// <summary>True if the local bundle or its main asset can't be read, and the content server has the file.</summary>
    internal bool IsDamaged { get; private set; }

    /// <summary>Downloads the bundle even if there is a local one.</summary>
    internal bool ReplacesLocalFile { get; init; }

    internal bool IsLoading => LoadState is EDownloadState.wait or EDownloadState.downloading && FailedEntry == null;

    public int RefCount
    {
        get => refCount;
        set
        {
            refCount = value;
            RecyledTime = value == 0 ? App.Current.Clock.Time : 0;
        }
    }

    /// <summary>Adds a reference. The callback runs immediately if the asset is ready, otherwise once it has loaded.</summary>
    /// <param name="asDep">Passes the bundle to the callback instead of the asset.</param>
    public void AddDelegate(LoadResFinishDelegate? cb, bool asDep)
    {
        switch (LoadState)
        {
            case EDownloadState.fail or EDownloadState.destroy:
                CustomDebug.LogError($"[资源]资源加载失败. (resPath:{resName})");
                break;
            case EDownloadState.finish:
                RefCount++;
                cb?.Invoke(resName, Get(asDep));
                break;
            default:
                RefCount++;
                waiting.Add((cb, asDep));
                break;
        }
    }

    public void StartLoadRes()
    {
        LoadState = EDownloadState.downloading;
        if (depInfo == null)
        {
            OnDepResLoaded();
            return;
        }
        depInfo.Failed = dependency => FailedEntry = dependency;
        depInfo.SetResLoadedCallBack(OnDepResLoaded);
        depInfo.StartLoadRes();
    }

    /// <summary>Runs the pending callbacks in request order.</summary>
    /// <param name="first">Called before the pending callbacks.</param>
    public void CallBack(LoadResFinishDelegate first)
    {
        LoadState = EDownloadState.finish;
        Failed = null;
        // Resolve the assets up front: a callback may unload this entry, and later callbacks must still receive theirs.
        var calls = waiting.ConvertAll(request => (request.CallBack, Asset: Get(request.IsDep)));
        waiting.Clear();
        var resObj = ResObj;
        App.Current.Guard(() => first(resName, resObj));
        foreach (var (callBack, asset) in calls) App.Current.Guard(() => callBack?.Invoke(resName, asset));
    }

    /// <summary>Releases one reference. The count never goes below 0.</summary>
    public void MinusRefCount()
    {
        if (refCount > 0) RefCount--;
    }

    /// <param name="force">Ignores the keep-alive time.</param>
    public bool CanDestroy(bool force)
    {
        if (refCount != 0 || ab == null || RecyledTime <= 0) return false;
        return force || App.Current.Clock.Time - RecyledTime > Config.resProfilseDestroyWaitTime;
    }

    /// <summary>Unloads the bundle and releases its dependencies. The asset stays valid where it is still in use.</summary>
    public void Destroy()
    {
        LoadState = EDownloadState.destroy;
        ab?.Unload();
        ab = null;
        asset = null;
        ResObj = null;
        depInfo?.Destroy();
        NotifyFailure(this);
    }

    /// <summary>Ends the load, so that the next request starts a new one.</summary>
    internal void ReportFailure()
    {
        LoadState = EDownloadState.fail;
        FailedTime = App.Current.Clock.Time;
        waiting.Clear();
        depInfo?.Destroy();
        NotifyFailure(FailedEntry!);
    }

    void NotifyFailure(ResLoader failed)
    {
        var listeners = Failed;
        Failed = null;
        listeners?.Invoke(failed);
    }

    void OnDepResLoaded()
    {
        job = new AssetBundleLoadHelper(resName, OnResLoaded) { SkipsLocalFiles = ReplacesLocalFile };
        LoadController.Instance.Enqueue(job);
    }

    void OnResLoaded(string name, object? obj)
    {
        var bundle = (Bundle?)obj;
        if (LoadState == EDownloadState.destroy)
        {
            bundle?.Unload();
            return;
        }
        if (bundle == null)
        {
            HasLoggedFailure = job!.HasLoggedFailure;
            IsDamaged = job.CanBeFetchedAgain;
            FailedEntry = this;
            return;
        }
        ab = bundle;
        LoadState = EDownloadState.loaded;
        ResObj = Get(isDep);
        if (ResObj != null) return;
        HasLoggedFailure = true;
        IsDamaged = job!.CanBeFetchedAgain;
        CustomDebug.LogError($"[资源]无法从AssetBundle中加载. (resName:{name})");
    }

    // The same bundle may be requested both for its asset (a texture) and as a dependency (of a material).
    object? Get(bool asDep) => asDep ? ab : asset ??= ab?.LoadAll().FirstOrDefault();
}
