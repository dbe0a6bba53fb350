using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Resource;

/// <summary>
/// Hands out the sprites of the interface. An atlas is loaded when its first sprite is ordered, and goes with a change of
/// scene when nobody holds one any more.
/// </summary>
public sealed class UITextureResFactory
{
    /// <summary>Seconds for which an atlas is kept at least after its last sprite came back.</summary>
    const float RES_DESTORY_TIME = 10;

    readonly List<UITextureRes> texList = [];

    public static UITextureResFactory Instance => Shared.Of<UITextureResFactory>();

    /// <param name="fullName">"atlas/sprite"; anything else is passed over.</param>
    /// <inheritdoc cref="OrderSpriteRes(string, string, uint, OnSpriteBack)"/>
    public void OrderSpriteRes(string? fullName, uint resIndex, OnSpriteBack callBack)
    {
        if (fullName?.Split('/') is [var texName, var spriteName]) OrderSpriteRes(texName, spriteName, resIndex, callBack);
    }

    /// <param name="resIndex">The caller's own number of this order.</param>
    /// <param name="callBack">Called at once or when the atlas is there, and never if that has no such sprite.</param>
    public void OrderSpriteRes(string texName, string spriteName, uint resIndex, OnSpriteBack callBack)
    {
        if (GetTexRes(texName) is { } known)
        {
            if (!known.IsResLoaded) known.CacheRequest(spriteName, resIndex, callBack);
            else if (known.GetSprite(spriteName) is { } sprite) callBack(resIndex, sprite);
            return;
        }
        var atlas = new UITextureRes(texName);
        atlas.CacheRequest(spriteName, resIndex, callBack);
        texList.Add(atlas);
        atlas.ReqTextureRes();
    }

    public void RecycleRes(SpriteRes? spRes)
    {
        if (spRes != null) GetTexRes(spRes.TexName)?.RecycleSpriteRes(spRes);
    }

    /// <summary>One that couldn't be loaded is as good as none: the next order tries again.</summary>
    public UITextureRes? GetTexRes(string texName) => texList.Find(atlas => atlas.Name == texName && !atlas.IsDestroied);

    /// <param name="force">Also those go whose last sprite has only just come back.</param>
    public void ClearWhenSwitchingScene(bool force)
    {
        var now = App.Current.Clock.Time;
        Clear(atlas => !atlas.IsResident && atlas.RefCount == 0 && (force || now - atlas.RecycleTime > RES_DESTORY_TIME));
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
