using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Resource;

/// <summary>
/// Provides UI sprites. An atlas is loaded when its first sprite is requested, and unloaded on a scene change if none of its
/// sprites is in use.
/// </summary>
public sealed class UITextureResFactory
{
    /// <summary>The minimum time in seconds that an atlas stays loaded after its last sprite is recycled.</summary>
    const float RES_DESTROY_TIME = 10;

    readonly List<UITextureRes> texList = [];

    public static UITextureResFactory Instance => Shared.Of<UITextureResFactory>();

    /// <param name="fullName">"atlas/sprite"; any other format is ignored.</param>
    /// <inheritdoc cref="OrderSpriteRes(string, string, uint, OnSpriteBack)"/>
    public void OrderSpriteRes(string? fullName, uint resIndex, OnSpriteBack callBack)
    {
        if (fullName?.Split('/') is [var texName, var spriteName]) OrderSpriteRes(texName, spriteName, resIndex, callBack);
    }

    /// <param name="resIndex">The caller's request number, passed back to the callback.</param>
    /// <param name="callBack">Called immediately or once the atlas has loaded; never called if the sprite is missing.</param>
    public void OrderSpriteRes(string texName, string spriteName, uint resIndex, OnSpriteBack callBack)
    {
        var atlas = GetTexRes(texName);
        if (atlas == null) texList.Add(atlas = new UITextureRes(texName));
        if (atlas.IsResLoaded)
        {
            if (atlas.GetSprite(spriteName) is { } sprite) callBack(resIndex, sprite);
            return;
        }
        atlas.CacheRequest(spriteName, resIndex, callBack);
        atlas.ReqTextureRes();
    }

    public void RecycleRes(SpriteRes? spRes)
    {
        if (spRes != null) GetTexRes(spRes.TexName)?.RecycleSpriteRes(spRes);
    }

    public UITextureRes? GetTexRes(string texName) => texList.Find(atlas => atlas.Name == texName && !atlas.IsDestroied);

    /// <param name="force">Also unloads unused atlases whose keep-alive time has not run out.</param>
    public void ClearWhenSwitchingScene(bool force)
    {
        var now = App.Current.Clock.Time;
        Clear(atlas => atlas.IsDestroied || (atlas is { IsLoading: false, IsResident: false, RefCount: 0 }
            && (force || now - atlas.RecycleTime > RES_DESTROY_TIME)));
    }

    public void Reset() => Clear(static _ => true);

    public void Destroy() => Reset();

    void Clear(Predicate<UITextureRes> match)
    {
        for (var i = texList.Count - 1; i >= 0; i--)
        {
            if (!match(texList[i])) continue;
            texList[i].Destroy();
            texList.RemoveAt(i);
        }
    }
}
