using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The glow that scrolls over an outfit: loads its texture and writes its settings into the model's materials.</summary>
public sealed class ActorFlowLight
{
    const string Keyword = "FLOW_LIGHT_ON", Strength = "_FlowLightOn";

    readonly SkinMaterials actorMats = new();

    /// <summary>The settings for the next texture that arrives.</summary>
    DressFlowLightVO? dressFlowLightVO;

    /// <summary>The settings in the materials; null while the glow is off.</summary>
    DressFlowLightVO? shown;

    Texture? flowTex;

    /// <summary>The cache references of <see cref="flowTex"/>, and of the texture that will replace it.</summary>
    AssetLeases? loaded, loading;

    internal bool IsLoadingTexture => loading is { HasFailed: false };

    public void AdjustData(Actor act) => Bind(act.Smr);

    public void GetSkinnedMeshMaterials(Actor act)
    {
        if (act.Smr is { } skin) Bind(skin);
    }

    public void InitVo(DressFlowLightVO vo) => dressFlowLightVO = vo;

    /// <summary>Shows the glow once its texture has loaded. Replaces a request that is still open.</summary>
    public void GetTexture(string? texName)
    {
        if (string.IsNullOrEmpty(texName)) return;
        CancelLoad();
        var path = $"actor/tex/{texName}.bndl";
        loading = new AssetLeases(failed: null);
        loading.Request<object>(TextureLab.Instance, path, asset => OnFlowTexLoaded(path, asset));
    }

    public void SetActorFlowEffect(DressFlowLightVO vo)
    {
        shown = vo;
        foreach (var material in actorMats.All)
        {
            if (material != null) Apply(vo, flowTex, material);
        }
    }

    /// <summary>Also cancels a texture request, which would otherwise enable the glow again.</summary>
    public void SetKeyWordDisable()
    {
        CancelLoad();
        shown = null;
        foreach (var material in actorMats.All)
        {
            material?.SetKeyword(Keyword, false);
            material?.SetFloat(Strength, 0);
        }
    }

    /// <summary>Carries the glow over to new clothes.</summary>
    public void Update()
    {
        if (shown != null && actorMats.TakeChange()) SetActorFlowEffect(shown);
    }

    public void End()
    {
        CancelLoad();
        loaded?.Release();
        loaded = null;
        flowTex = null;
        shown = null;
        dressFlowLightVO = null;
        actorMats.Bind(null);
    }

    public void OnDestroy() => End();

    internal void Bind(SkinnedMeshRenderer? skin)
    {
        actorMats.Bind(skin);
        if (shown != null) SetActorFlowEffect(shown);
    }

    /// <summary>Writes a glow into one material. Properties that its shader lacks are skipped.</summary>
    static void Apply(DressFlowLightVO vo, Texture? texture, Material material)
    {
        material.SetKeyword(Keyword, true);
        material.SetFloat(Strength, vo.keyword);
        if (texture != null) material.SetTexture("_FlowLightTex", texture);
        material.SetColor("_FlowLightColor", vo.col);
        if (SkinMaterials.IsBody(material)) SetScroll(material, vo.tillingBodyVector, vo.bodySpeedX, vo.bodySpeedZ);
        else if (SkinMaterials.IsHead(material)) SetScroll(material, vo.tillingHeadVector, vo.headSpeedX, vo.headSpeedZ);
    }

    static void SetScroll(Material material, Vector4 tiling, float speedX, float speedZ)
    {
        material.SetVector("_FlowLightTilling", tiling);
        material.SetFloat("_FlowLightXSpeed", speedX);
        material.SetFloat("_FlowLightZSpeed", speedZ);
    }

    void CancelLoad()
    {
        loading?.Release();
        loading = null;
    }

    void OnFlowTexLoaded(string path, object asset)
    {
        if (asset is not Texture texture)
        {
            CustomDebug.LogError($"流光obj：{asset}");
            CustomDebug.LogError($"流光贴图为空:{path}");
            CancelLoad();
            return;
        }
        loaded?.Release();
        loaded = loading;
        loading = null;
        flowTex = texture;
        if (dressFlowLightVO != null) SetActorFlowEffect(dressFlowLightVO);
    }
}
