using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The bundles that an asset's bundle refers to, which must be loaded before the asset.</summary>
public sealed class DependenceInfo
{
    readonly AssetLeases leases;
    string[]? depMesh, depShader, depTexture, depMaterial, depAnimationclip;
    BaseDelegate? callback;

    // Quiet, because the asset's owners log the failure.
    public DependenceInfo() => leases = new AssetLeases(() => Failed?.Invoke(leases!.FailedEntry!)) { IsQuiet = true };

    /// <summary>The number of dependencies still loading; -1 until a Set…Info method is called.</summary>
    public int loadingResCount { get; private set; } = -1;

    /// <summary>The path of the dependent asset.</summary>
    public string resPath { get; private set; } = "";

    /// <summary>Called instead of the completion callback, with the dependency that has failed.</summary>
    internal Action<ResLoader>? Failed { private get; set; }

    public void SetPrefabInfo(PrefabAndDependRes depRes)
    {
        resPath = depRes.prefabPath;
        depMesh = depRes.meshPath;
        depShader = depRes.shaderPath;
        depTexture = depRes.texturePath;
        depMaterial = depRes.materialPath;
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
        depShader = matDep.shaderArray;
        depTexture = matDep.textureArray;
        Count(depShader, depTexture);
    }

    /// <summary>Tracks only shaders: UI elements load their own materials, textures and fonts.</summary>
    public void SetUIInfo(UIAndDependRes styleContent)
    {
        resPath = PathManager.UIStylePrefabPath(styleContent.preafabName);
        depShader = styleContent.depShaderPaths;
        Count(depShader);
    }

    /// <param name="deleg">Called once; immediately if no dependencies are pending.</param>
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

    /// <summary>Releases all dependencies and immediately unloads the unreferenced assets of their caches.</summary>
    public void Destroy()
    {
        callback = null;
        leases.Release();
        if (depMaterial != null) MaterialLab.Instance.ClearUnuseRes(true);
        if (depAnimationclip != null) AnimationClipLab.Instance.ClearUnuseRes(true);
        if (depTexture != null) TextureLab.Instance.ClearUnuseRes(true);
        if (depMesh != null) MeshLab.Instance.ClearUnuseRes(true);
        if (depShader != null) ShaderLab.Instance.ClearUnuseRes(true);
    }

    void Count(params ReadOnlySpan<string[]?> lists)
    {
        loadingResCount = 0;
        foreach (var list in lists) loadingResCount += list?.Length ?? 0;
    }

    void Request(AbstractBaseLab lab, string[]? paths)
    {
        foreach (var path in paths ?? []) leases.Request<Bundle>(lab, path, OnResLoaded);
    }

    void OnResLoaded(Bundle bundle)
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
