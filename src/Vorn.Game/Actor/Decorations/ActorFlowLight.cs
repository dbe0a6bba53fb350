namespace Vorn.Core;

/// <summary>Stand-in: the glow that scrolls over an outfit.</summary>
public sealed class ActorFlowLight
{
    internal bool IsLoadingTexture => false;

    public void AdjustData(Actor act) { }

    public void Update() { }

    public void End() { }

    public void OnDestroy() { }

    public void GetSkinnedMeshMaterials(Actor act) { }

    public void InitVo(DressFlowLightVO vo) { }

    public void GetTexture(string texName) { }

    public void SetKeyWordDisable() { }
}
