using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The glow on a previewed model's outfit, chosen by an id. It carries over to new clothes.</summary>
sealed class PreviewFlowLight
{
    readonly ActorFlowLight glow = new();
    int shownId;

    public void UpdateDressFlowingLight(SkinnedMeshRenderer skin, int id)
    {
        glow.Update();
        if (id == shownId) return;
        ClearFlowingLight();
        shownId = id;
        if (id < 1 || DressFlowLightTable.GetDressFlowLightVo(id) is not { } light) return;
        glow.Bind(skin);
        glow.InitVo(light);
        glow.GetTexture(light.texName);
    }

    /// <summary>Also releases the texture, or cancels its request.</summary>
    public void ClearFlowingLight()
    {
        glow.SetKeyWordDisable();
        glow.End();
        shownId = 0;
    }
}
