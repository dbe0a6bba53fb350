/*
 * Builds its material once at creation, filters each image through it and destroys it with the
 * component; if the shader is missing or unsupported, the image is copied unchanged.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Drains the colour from a camera's image.</summary>
public sealed class GreyEffect : PostEffectBase
{
    Material? greyMaterial;

    protected override void OnCreated() =>
        greyMaterial = GenerateMaterial(App.RenderPipeline.Shaders.Find("PostEffect/GreyEffect"));

    protected override void OnImagePass(RenderTexture source, RenderTexture destination) =>
        Filter(source, destination, greyMaterial);

    protected override void OnDestroyed() => greyMaterial?.Destroy();
}
