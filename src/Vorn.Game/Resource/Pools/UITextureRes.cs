using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Resource;

/// <summary>An atlas sprite. Each receiver must recycle it once through <see cref="UITextureResFactory"/>.</summary>
public sealed class SpriteRes : Res<Sprite>
{
    /// <summary>True if a player uploaded the image.</summary>
    public bool FromUpload { get; set; }

    /// <summary>The atlas name.</summary>
    public string TexName { get; init; } = "";
}

/// <summary>Receives a sprite with the caller's request number, so that the caller can detect stale results.</summary>
public delegate void OnSpriteBack(uint resIndex, SpriteRes sprite);

/// <summary>A sprite request waiting for its atlas to load.</summary>
public readonly record struct SpriteReference(uint resIndex, OnSpriteBack callBack);

/// <summary>A sprite atlas, with one reference count for all its sprites.</summary>
public sealed class UITextureRes(string name)
{
    readonly Dictionary<string, SpriteRes> spriteDict = [];
    readonly Dictionary<string, List<SpriteReference>> spriteCallBackDict = [];
    AssetLeases? lease;

    public string Name => name;

    /// <summary>True if the UI always needs this atlas, so that it survives scene changes.</summary>
    public bool IsResident { get; private set; } =
        name.StartsWith("rtex_", StringComparison.Ordinal) || name.Contains("tex_prop") || name == "tex_emoji";

    public bool IsResLoaded { get; private set; }

    public bool IsDestroied { get; private set; } // sic

    /// <summary>The number of outstanding sprite references.</summary>
    public uint RefCount { get; private set; }

    /// <summary>Game time in seconds at which the last sprite was recycled; 0 while in use or never used.</summary>
    public float RecycleTime { get; private set; }

    /// <summary>Elements wait for an atlas that is loading, so it must not be unloaded.</summary>
    internal bool IsLoading => !IsResLoaded && lease is { HasFailed: false };

    string ResPath => PathManager.UITexturePath(name);

    /// <summary>
    /// Loads the atlas, unless it is loading or loaded. After a failure, the waiting requests are kept for the next load.
    /// </summary>
    public void ReqTextureRes()
    {
        if (IsDestroied || lease is { HasFailed: false }) return;
        lease = new AssetLeases(failed: null, LogFailure);
        lease.Request<Bundle>(TextureLab.Instance, ResPath, bundle => OnTextureLoaded(ResPath, bundle));
    }

    public void CacheRequest(string spriteName, uint resIndex, OnSpriteBack callback)
    {
        if (!spriteCallBackDict.TryGetValue(spriteName, out var waiting)) spriteCallBackDict[spriteName] = waiting = [];
        waiting.Add(new SpriteReference(resIndex, callback));
    }

    /// <summary>Adds a reference. Returns null if the atlas has no such sprite.</summary>
    public SpriteRes? GetSprite(string spriteName)
    {
        Reuse();
        if (!spriteDict.TryGetValue(spriteName, out var sprite)) return null;
        RefCount++;
        sprite.RefCount++;
        return sprite;
    }

    public void RecycleSpriteRes(SpriteRes? res)
    {
        // Ignore surplus releases, which could unload the atlas while other sprites are still in use.
        if (res is not { RefCount: > 0 } || !IsResLoaded) return;
        res.RefCount--;
        if (--RefCount == 0) Recycle();
    }

    public void Recycle() => RecycleTime = App.Current.Clock.Time;

    public void Reuse() => RecycleTime = 0;

    public void Destroy()
    {
        if (IsDestroied) return;
        foreach (var sprite in spriteDict.Values) sprite.Destory();
        spriteDict.Clear();
        spriteCallBackDict.Clear();
        IsResLoaded = false;
        IsResident = false;
        IsDestroied = true;
        lease?.Release();
    }

    public void OnTextureLoaded(string texPath, object? obj)
    {
        if (obj is not Bundle bundle)
        {
            LogFailure(texPath);
            Destroy();
            return;
        }
        if (IsDestroied) return;
        foreach (var sprite in bundle.LoadSprites())
        {
            var spriteName = GetSpriteNameWithoutVersion(sprite.Name);
            spriteDict.TryAdd(spriteName, new SpriteRes { Name = spriteName, TexName = name, Value = sprite, Changeable = true });
        }
        IsResLoaded = true;
        CompleteRequests();
    }

    static void LogFailure(string path) => CustomDebug.LogError($"[资源]图集资源加载失败. (path:{path})");

    static string GetSpriteNameWithoutVersion(string spriteName) =>
        spriteName.IndexOf('@') is var sign and > 0 ? spriteName[..sign] : spriteName;

    void CompleteRequests()
    {
        // Iterate over a copy: a callback may request more sprites or destroy the atlas.
        foreach (var spriteName in spriteDict.Keys.ToArray())
        {
            if (!spriteCallBackDict.Remove(spriteName, out var waiting)) continue;
            foreach (var (resIndex, callBack) in waiting)
            {
                if (GetSprite(spriteName) is { } sprite) App.Current.Guard(() => callBack(resIndex, sprite));
            }
        }
        // The remaining requests are for sprites that the atlas doesn't contain.
        spriteCallBackDict.Clear();
    }
}
