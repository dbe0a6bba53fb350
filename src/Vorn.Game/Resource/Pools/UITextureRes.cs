using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Resource;

/// <summary>A sprite of an atlas. Whoever gets it gives it back once, to <see cref="UITextureResFactory"/>.</summary>
public sealed class SpriteRes : Res<Sprite>
{
    /// <summary>Its picture came from a player.</summary>
    public bool FromUpload { get; set; }

    /// <summary>The atlas.</summary>
    public string TexName { get; init; } = "";
}

/// <summary>Gets a sprite with the number that he gave to his order, which tells him whether he still wants it.</summary>
public delegate void OnSpriteBack(uint resIndex, SpriteRes sprite);

/// <summary>An order that waits for its atlas.</summary>
public readonly record struct SpriteReference(uint resIndex, OnSpriteBack callBack);

/// <summary>An atlas: many sprites in one texture, counted as one.</summary>
public sealed class UITextureRes(string name)
{
    readonly Dictionary<string, SpriteRes> spriteDict = [];
    readonly Dictionary<string, List<SpriteReference>> spriteCallBackDict = [];

    public string Name => name;

    /// <summary>The interface needs it at all times.</summary>
    public bool IsResident { get; private set; } =
        name.StartsWith("rtex_", StringComparison.Ordinal) || name.Contains("tex_prop") || name == "tex_emoji";

    public bool IsResLoaded { get; private set; }

    public bool IsDestroied { get; private set; } // sic

    /// <summary>Sprites that were handed out and not given back.</summary>
    public uint RefCount { get; private set; }

    /// <summary>Since when nobody holds a sprite, in seconds of game time; 0 before anybody did.</summary>
    public float RecycleTime { get; private set; }

    string ResPath => PathManager.UITexturePath(name);

    public void ReqTextureRes()
    {
        if (!IsDestroied) TextureLab.Instance.RequestRes(ResPath, OnTextureLoaded, isDep: true);
    }

    public void CacheRequest(string spriteName, uint resIndex, OnSpriteBack callback)
    {
        if (!spriteCallBackDict.TryGetValue(spriteName, out var waiting)) spriteCallBackDict[spriteName] = waiting = [];
        waiting.Add(new SpriteReference(resIndex, callback));
    }

    /// <summary>Counts one more holder. None when the atlas has no such sprite.</summary>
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
        // Given back more often than it was handed out, a sprite would take the atlas from others.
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
        (IsResLoaded, IsResident, IsDestroied) = (false, false, true);
        TextureLab.Instance.RemoveResRef(ResPath);
    }

    public void OnTextureLoaded(string texPath, object? obj)
    {
        if (obj is not Bundle bundle)
        {
            CustomDebug.LogError($"[资源]图集资源加载失败. (path:{texPath})");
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
        Answer();
    }

    static string GetSpriteNameWithoutVersion(string spriteName) =>
        spriteName.IndexOf('@') is var sign and > 0 ? spriteName[..sign] : spriteName;

    void Answer()
    {
        // Who gets a sprite may order more, and may have the atlas destroyed.
        foreach (var spriteName in spriteDict.Keys.ToArray())
        {
            if (!spriteCallBackDict.Remove(spriteName, out var waiting)) continue;
            foreach (var (resIndex, callBack) in waiting)
            {
                if (GetSprite(spriteName) is { } sprite) App.Current.Guard(() => callBack(resIndex, sprite));
            }
        }
        // The others ordered sprites that the atlas doesn't have.
        spriteCallBackDict.Clear();
    }
}
