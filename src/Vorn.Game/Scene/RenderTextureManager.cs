using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Lends render textures from the engine's pool. All have 8 bits for each of four channels.</summary>
public sealed class RenderTextureManager
{
    public static RenderTextureManager Instance => Shared.Of<RenderTextureManager>();

    /// <param name="depthBuffer">Bits; 0 for none.</param>
    public RenderTexture GetTemporary(int width, int height, int depthBuffer) =>
        App.Current.RenderPipeline.Rent(width, height, depthBuffer);

    public void ReleaseTemporary(RenderTexture renTex) => App.Current.RenderPipeline.Return(renTex);
}
