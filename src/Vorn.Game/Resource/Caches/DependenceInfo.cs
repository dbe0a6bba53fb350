namespace Vorn.Core;

/// <summary>What an asset needs before it can be read: bundles that its own one refers to.</summary>
public sealed class DependenceInfo
{
    string[]? depMesh, depShader, depTexture, depMaterial, depAnimationclip;
    BaseDelegate? callback;

    /// <summary>How many are still awaited; -1 before the set is filled.</summary>
    public int loadingResCount { get; private set; } = -1;

    /// <summary>Of the asset itself.</summary>
    public string resPath { get; private set; } = "";

    public void SetPrefabInfo(PrefabAndDependRes depRes)
    {
        resPath = depRes.prefabPath;
        (depMesh, depShader) = (depRes.meshPath, depRes.shaderPath);
        (depTexture, depMaterial) = (depRes.texturePath, depRes.materialPath);
        Count(depMesh, depShader, depTexture, depMaterial);
    }

    public void SetAnimatorInfo(AnimatorAndDependRes aaDep)
    {
        resPath = PathManager.ActorTypeNameToAnimatorRelatePath(aaDep.Name);
        depAnimationclip = aaDep.aniClipArray;
        Count(depAnimationclip);
    }

    public void SetMaterialInfo(MatAndDependRes matDep)
    {
        resPath = PathManager.ActorMatToRelatePath(matDep.Name);
        (depShader, depTexture) = (matDep.shaderArray, matDep.textureArray);
        Count(depShader, depTexture);
    }

    /// <summary>Interface elements fetch their materials, textures and fonts themselves.</summary>
    public void SetUIInfo(UIAndDependRes styleContent)
    {
        resPath = PathManager.UIStylePrefabPath(styleContent.preafabName);
        depShader = styleContent.depShaderPaths;
        Count(depShader);
    }

    /// <param name="deleg">Called once, now if there is nothing to wait for.</param>
    public void SetResLoadedCallBack(BaseDelegate deleg)
    {
        callback = deleg;
        if (loadingResCount == 0) Complete();
    }

    public void StartLoadRes()
    {
        if (loadingResCount == 0)
        {
            Complete();
            return;
        }
        Request(ShaderLab.Instance, depShader);
        Request(TextureLab.Instance, depTexture);
        Request(MeshLab.Instance, depMesh);
        Request(MaterialLab.Instance, depMaterial);
        Request(AnimationClipLab.Instance, depAnimationclip);
    }

    /// <summary>Releases all of them, and what nobody else holds goes at once.</summary>
    public void Destroy()
    {
        callback = null;
        Release(MaterialLab.Instance, depMaterial);
        Release(AnimationClipLab.Instance, depAnimationclip);
        Release(TextureLab.Instance, depTexture);
        Release(MeshLab.Instance, depMesh);
        Release(ShaderLab.Instance, depShader);
    }

    static void Release(AbstractBaseLab lab, string[]? paths)
    {
        if (paths == null) return;
        foreach (var path in paths) lab.RemoveResRef(path);
        lab.ClearUnuseRes(true);
    }

    void Count(params ReadOnlySpan<string[]?> lists)
    {
        loadingResCount = 0;
        foreach (var list in lists) loadingResCount += list?.Length ?? 0;
    }

    void Request(AbstractBaseLab lab, string[]? paths)
    {
        foreach (var path in paths ?? []) lab.RequestRes(path, OnResLoaded, isDep: true);
    }

    void OnResLoaded(string name, object? obj)
    {
        if (--loadingResCount == 0) Complete();
    }

    void Complete()
    {
        var call = callback;
        callback = null;
        call?.Invoke();
    }
}
