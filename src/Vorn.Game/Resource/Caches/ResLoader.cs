using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One asset of a cache, from the first request to its end.</summary>
/// <param name="isDep">It was first asked for as something that another asset needs.</param>
/// <param name="depInfo">What has to be there before it.</param>
public sealed class ResLoader(string resName, bool isDep, DependenceInfo? depInfo)
{
    readonly List<(LoadResFinishDelegate? CallBack, bool IsDep)> waiting = [];
    Bundle? ab;
    EngineObject? asset;
    int refCount;

    /// <summary>Shaders are few and slow to prepare, so they stay.</summary>
    public bool KeepAlive { get; } = resName.Contains("shader");

    public int CreatedFrame { get; } = App.Current.Clock.Frame;

    /// <summary>Since when nobody holds it, in seconds of game time; 0 while somebody does.</summary>
    public float RecyledTime { get; private set; } // sic

    public string ResName => resName;

    /// <summary>The first asset of its bundle or, for a dependency, the bundle.</summary>
    public object? ResObj { get; private set; }

    public EDownloadState LoadState { get; private set; }

    public DependenceInfo? DepInfo => depInfo;

    public int RefCount
    {
        get => refCount;
        set => (refCount, RecyledTime) = (value, value == 0 ? App.Current.Clock.Time : 0);
    }

    /// <summary>Counts one more holder, who is called now or when the asset is handed out.</summary>
    /// <param name="asDep">He wants the bundle.</param>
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
        depInfo.SetResLoadedCallBack(OnDepResLoaded);
        depInfo.StartLoadRes();
    }

    /// <summary>Hands the asset to all who wait for it, in the order in which they asked.</summary>
    /// <param name="first">Gets it before them.</param>
    public void CallBack(LoadResFinishDelegate first)
    {
        LoadState = EDownloadState.finish;
        // A holder may let it go at once, and the others are to get it all the same.
        var calls = waiting.ConvertAll(holder => (holder.CallBack, Asset: Get(holder.IsDep)));
        waiting.Clear();
        var own = ResObj;
        App.Current.Guard(() => first(resName, own));
        foreach (var (callBack, asset) in calls) App.Current.Guard(() => callBack?.Invoke(resName, asset));
    }

    /// <summary>One holder less. More than there are can't go.</summary>
    public void MinusRefCount()
    {
        if (refCount > 0) RefCount--;
    }

    /// <param name="force">However short the time is that nobody has held it.</param>
    public bool CanDestroy(bool force)
    {
        if (refCount != 0 || ResObj == null || RecyledTime <= 0) return false;
        return force || App.Current.Clock.Time - RecyledTime > Config.resProfilseDestroyWaitTime;
    }

    /// <summary>Lets go of the asset, which lives on where it's still used, and of all that it needed.</summary>
    public void Destroy()
    {
        LoadState = EDownloadState.destroy;
        ab?.Unload();
        (ab, asset, ResObj) = (null, null, null);
        depInfo?.Destroy();
    }

    void OnDepResLoaded() => LoadController.Instance.LoadAssetBundleRes(resName, OnResLoaded);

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
            LoadState = EDownloadState.fail;
            return;
        }
        ab = bundle;
        LoadState = EDownloadState.loaded;
        ResObj = Get(isDep);
        if (ResObj == null) CustomDebug.LogError($"[资源]无法从AssetBundle中加载. (resName:{name})");
    }

    // One asks for a texture, another for a material that needs it: each gets what he counts on.
    object? Get(bool asDep) => asDep ? ab : asset ??= ab?.LoadAll().FirstOrDefault();
}
