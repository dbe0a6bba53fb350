/*
 * Supplies textures through the pooling inherited from ResFactory, handing load requests and
 * bundle releases to TextureLab.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Resource;

public sealed class TextureResFactory : ResFactory<Res<Texture>, Texture>
{
    public TextureResFactory() => resShouldRecycle = false;

    public static TextureResFactory Instance => Shared.Of<TextureResFactory>();

    public override void Destroy()
    {
        // Clean up before dropping the shared entry, so that code called here doesn't look up
        // Instance after it is forgotten.
        base.Destroy();
        Shared.Forget<TextureResFactory>();
    }

    protected override void SendReqToLab(ResRequest req) => TextureLab.Instance.RequestRes(req);

    protected override void ClearAssetBundle(string resPath) => TextureLab.Instance.RemoveResRefDirectly(resPath);
}
