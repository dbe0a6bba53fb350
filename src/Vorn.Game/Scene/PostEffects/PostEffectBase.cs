using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The base of the components that filter a camera's image.</summary>
public abstract class PostEffectBase : Component
{
    /// <summary>A copy of the shader level of detail, 100 to 500.</summary>
    public static ref int globalMaximumLOD => ref Shared.Of<Detail>().Maximum;

    /// <summary>Returns null for a missing or unsupported shader; the effect then passes the image through.</summary>
    public static Material? GenerateMaterial(Shader? shader) => shader is { Supported: true } ? new Material(shader) : null;

    /// <summary>Draws through the first pass of a material, or copies the image if there is none.</summary>
    internal static void Filter(RenderTexture source, RenderTexture destination, Material? material)
    {
        if (material.Exists()) App.Current.RenderPipeline.Blit(source, destination, material);
        else App.Current.RenderPipeline.Copy(source, destination);
    }

    sealed class Detail
    {
        public int Maximum;
    }
}
