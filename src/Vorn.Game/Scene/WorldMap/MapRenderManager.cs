using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

public enum EMapState
{
    None,
    SmallMap,
    BigMap,
}

/// <summary>Stand-in: the small and the big map, which draw nothing.</summary>
public sealed class MapRenderManager
{
    public static MapRenderManager Instance => Shared.Of<MapRenderManager>();

    public RenderTexture? MapRenderTexture => null;

    public void EnterScene() { }

    public void SetMapVO(MapVO mapVO) { }

    public void Update() { }

    public void StartRender() { }

    public void EndRender() { }

    public void ChangeState(EMapState inputMapState, int width, int height) { }

    public void UpdateCamForBigMap() { }

    public void Destroy() => Shared.Forget<MapRenderManager>();
}
