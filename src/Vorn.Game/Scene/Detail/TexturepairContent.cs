using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One texture property of a material. A low-resolution texture has an "@" in its name, as in "rock@low"; its high version is
/// loaded on first use and referenced until <see cref="Destroy"/>. Any other texture serves as both versions.
/// </summary>
public sealed class TexturepairContent
{
    readonly string matTexPropKey;

    /// <summary>Null if the texture has no separate high version.</summary>
    readonly string? highTexPath;

    Material? mat;
    Texture? lowTex, highTex;
    bool wantsHigh;

    /// <summary>The reference to the high version; null until its first use.</summary>
    AssetLeases? high;

    public TexturepairContent(string matTexPropKey, Texture tex, Material mat)
    {
        this.matTexPropKey = matTexPropKey;
        this.mat = mat;
        lowTex = tex;
        if (tex.Name.Contains('@')) highTexPath = PathManager.GetHighTextNameByLowText(tex.Name);
        else highTex = tex;
    }

    public void ApplyLowTexture()
    {
        wantsHigh = false;
        Assign(lowTex);
    }

    public void ApplyHighTexture()
    {
        wantsHigh = true;
        if (highTex.Exists())
        {
            Assign(highTex);
        }
        else if (high is not { HasFailed: false } && highTexPath != null && mat != null
            && !TextureLab.Instance.HasJustFailed(highTexPath))
        {
            high = new AssetLeases(failed: null);
            high.Request<Texture>(TextureLab.Instance, highTexPath, OnHighTexLoaded);
        }
    }

    /// <summary>The material keeps the texture that it was last given.</summary>
    public void Destroy()
    {
        high?.Release();
        high = null;
        highTex = null;
        lowTex = null;
        mat = null;
    }

    void OnHighTexLoaded(Texture texture)
    {
        highTex = texture;
        if (wantsHigh) Assign(texture);
    }

    void Assign(Texture? texture)
    {
        if (mat.Exists()) mat.SetTexture(matTexPropKey, texture);
    }
}
