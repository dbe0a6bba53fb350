using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Gives synchronous access to a few small, always-needed assets that are preloaded from one bundle.</summary>
public static class ResourcesHelper
{
    /// <summary>The length of the "assets/res/" prefix in asset names such as "assets/res/selectedmat.mat".</summary>
    const int FolderLength = 11;

    public static EDownloadState currentState => Cache.State;

    static Preloaded Cache => Shared.Of<Preloaded>();

    /// <param name="path">Case-insensitive, without the folder prefix and extension.</param>
    public static object? Load(string path)
    {
        path = path.ToLowerInvariant();
        if (!Cache.Assets.TryGetValue(path, out var asset)) return null;
        if (asset == null) CustomDebug.Log($"Resources资源{path}为空");
        return asset;
    }

    /// <param name="callback">Always called synchronously, even if the bundle is missing.</param>
    public static void PreLoad(BaseDelegate callback)
    {
        if (Cache.Bundle == null)
        {
            Cache.Assets.Clear();
            Cache.State = EDownloadState.wait;
            StartDown();
        }
        callback();
    }

    /// <summary>Also destroys the assets loaded from the bundle.</summary>
    public static void Destroy()
    {
        Cache.Bundle?.Unload(destroyLoaded: true);
        Cache.Bundle = null;
    }

    /// <summary>Reloads the bundle, which may differ between languages.</summary>
    public static void ChangeLanguage()
    {
        Destroy();
        PreLoad(static () => { });
    }

    static void StartDown()
    {
        var path = PathManager.GetPreRes(withExtName: false);
        var name = Md5.ChangeFileNameToMd5(path, AES.NewVersionKey, ResExtType.Art, withExtName: true);
        foreach (var source in LoadResPolicy.GetCurrentPolicyOrders())
        {
            // Never download it: there is no UI yet to show progress.
            if (source == EFileSources.Web || !LoadResPolicy.IsResExist(source, name)) continue;
            if (source == EFileSources.DataPath)
            {
                name = Md5.ChangeFileNameToMd5(path, AES.PackageVersionKey, ResExtType.Art, withExtName: true);
            }
            LoadAssets(App.Current.Bundles.Open(PathManager.GetStoredPath(source, name), AES.BundleStart));
            Cache.State = EDownloadState.finish;
            return;
        }
        Cache.State = EDownloadState.fail;
    }

    static void LoadAssets(Bundle? bundle)
    {
        Cache.Bundle = bundle;
        foreach (var name in bundle?.Names ?? [])
        {
            var key = name.Length > FolderLength ? name[FolderLength..].Split('.')[0] : "";
            if (!Cache.Assets.ContainsKey(key)) Cache.Assets.Add(key, bundle!.Load(name));
        }
    }

    sealed class Preloaded
    {
        public readonly Dictionary<string, object?> Assets = [];
        public EDownloadState State;
        public Bundle? Bundle;
    }
}
