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

    /// <summary>True from the request until its reference is released, even if the load fails.</summary>
    bool loadingHighTex;

    public TexturepairContent(string matTexPropKey, Texture tex, Material mat)
    {
        (this.matTexPropKey, this.mat, lowTex) = (matTexPropKey, mat, tex);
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
        else if (!loadingHighTex && highTexPath != null && mat != null)
        {
            loadingHighTex = true;
            // Every instance of a material requests the texture; a failure has been logged for the first.
            if (!TextureLab.Instance.HasFailed(highTexPath)) TextureLab.Instance.RequestRes(highTexPath, OnHighTexLoaded);
        }
    }

    /// <summary>The material keeps the texture that it was last given.</summary>
    public void Destroy()
    {
        if (loadingHighTex) TextureLab.Instance.RemoveResRef(highTexPath!);
        (loadingHighTex, highTex, lowTex, mat) = (false, null, null, null);
    }

    void OnHighTexLoaded(string path, object? obj)
    {
        if (!loadingHighTex || (obj is Bundle bundle ? bundle.LoadAll().FirstOrDefault() : obj) is not Texture texture) return;
        highTex = texture;
        if (wantsHigh) Assign(texture);
    }

    void Assign(Texture? texture)
    {
        if (mat.Exists()) mat.SetTexture(matTexPropKey, texture);
    }
}
