using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Makes the bright parts of a camera's image glow. The glow is computed at an eighth of the image's size.</summary>
public sealed class BloomEffect : PostEffectBase, IFxaaPass
{
    const int BrightPass = 0, BlurPass = 1, CombinePass = 2;

    /// <summary>How many times each side of the image is halved.</summary>
    const int downSample = 3;

    /// <summary>In texels of the small buffers.</summary>
    const int blurSampleInterval = 1;

    const float bloomFactor = 0.6f;

    static readonly Color colorThreshold = new(0.4549f, 0.3804f, 0.3804f), bloomColor = new(1, 0.9373f, 0.9176f);

    bool needsFxaa;

    /// <summary>The display level is high enough for bloom.</summary>
    public static bool LodPass => globalMaximumLOD > 399;

    bool IFxaaPass.NeedsFxaa { get => needsFxaa; set => needsFxaa = value; }

    static ref Material? bloomMaterial => ref Shared.Of<SharedMaterial>().Value;

    protected override void OnCreated() =>
        bloomMaterial ??= GenerateMaterial(App.RenderPipeline.Shaders.Find("PostEffect/BloomEffect"));

    protected override void OnImagePass(RenderTexture source, RenderTexture destination)
    {
        var pipeline = App.RenderPipeline;
        if (bloomMaterial is not { } material)
        {
            pipeline.Copy(source, destination);
            return;
        }
        var (width, height) = (Math.Max(source.Width >> downSample, 1), Math.Max(source.Height >> downSample, 1));
        var (scratch, glow) = (pipeline.Rent(width, height), pipeline.Rent(width, height));
        // The glow of the previous frame is a render target now, and must not be bound as a texture too.
        material.SetTexture("_BlurTex", null);
        material.SetColor("_ColorThreshold", colorThreshold);
        pipeline.Blit(source, glow, material, BrightPass);
        material.SetVector("_Offsets", Vector4.UnitY * blurSampleInterval);
        pipeline.Blit(glow, scratch, material, BlurPass);
        material.SetVector("_Offsets", Vector4.UnitX * blurSampleInterval);
        pipeline.Blit(scratch, glow, material, BlurPass);
        material.SetTexture("_BlurTex", glow);
        material.SetColor("_BloomColor", bloomColor);
        material.SetFloat("_BloomFactor", bloomFactor);
        material.SetKeyword("FXAA", needsFxaa);
        pipeline.Blit(source, destination, material, CombinePass);
        pipeline.Return(scratch);
        pipeline.Return(glow);
    }

    sealed class SharedMaterial
    {
        public Material? Value;
    }
}
