using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A few small assets that the game needs at any moment. They come in one bundle and are there for the asking.</summary>
public static class ResourcesHelper
{
    /// <summary>The bundle's assets are named by their files, "assets/res/selectedmat.mat" for example.</summary>
    const int FolderLength = 11;

    public static EDownloadState currentState => Now.State;

    static Preloaded Now => Shared.Of<Preloaded>();

    /// <param name="path">Without folder prefix and extension, in any case.</param>
    public static object? Load(string path)
    {
        path = path.ToLowerInvariant();
        if (!Now.Assets.TryGetValue(path, out var asset)) return null;
        if (asset == null) CustomDebug.Log($"Resources资源{path}为空");
        return asset;
    }

    /// <param name="callback">Called within this call, also when there is no bundle.</param>
    public static void PreLoad(BaseDelegate callback)
    {
        if (Now.Bundle == null)
        {
            Now.Assets.Clear();
            Now.State = EDownloadState.wait;
            StartDown();
        }
        callback();
    }

    /// <summary>Also destroys what was taken out of the bundle.</summary>
    public static void Destroy()
    {
        Now.Bundle?.Unload(destroyTaken: true);
        Now.Bundle = null;
    }

    /// <summary>The new language may have another bundle.</summary>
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
            // Nothing is shown yet that could tell how long a download takes.
            if (source == EFileSources.Web || !LoadResPolicy.IsResExist(source, name)) continue;
            if (source == EFileSources.DataPath)
            {
                name = Md5.ChangeFileNameToMd5(path, AES.PackageVersionKey, ResExtType.Art, withExtName: true);
            }
            Take(App.Current.Bundles.Open(PathManager.GetStoredPath(source, name), AES.BundleStart));
            Now.State = EDownloadState.finish;
            return;
        }
        Now.State = EDownloadState.fail;
    }

    static void Take(Bundle? bundle)
    {
        Now.Bundle = bundle;
        foreach (var name in bundle?.Names ?? [])
        {
            var key = name.Length > FolderLength ? name[FolderLength..].Split('.')[0] : "";
            if (!Now.Assets.ContainsKey(key)) Now.Assets.Add(key, bundle!.Load(name));
        }
    }

    sealed class Preloaded
    {
        public readonly Dictionary<string, object?> Assets = [];
        public EDownloadState State;
        public Bundle? Bundle;
    }
}
