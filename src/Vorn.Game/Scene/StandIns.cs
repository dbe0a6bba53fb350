/*
 * Lets callers run without a scene: loading completes as soon as it starts, there is no map image,
 * and the update and render calls do nothing.
 */
using Vorn.Engine;

// Stubs for the scene and camera classes that the core and session code call. Not implemented yet: the scene is empty.
namespace Vorn.Core;

public static class GlobalLOD
{
    /// <summary>
    /// The limit is a multiple of the lowest detail, so level 2 gives twice that value and level 0
    /// gives 0.
    /// </summary>
    public static void ChangeLODLevel(int lodLv) =>
        App.Current.RenderPipeline.MaximumDetail = lodLv * RenderPipeline.LowestDetail;
}

public sealed class SceneResManager
{
    public static SceneResManager Instance => Shared.Of<SceneResManager>();

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<SceneResManager>();
}

public enum EMapState
{
    None,
    SmallMap,
    BigMap,
}

public sealed class MapRenderManager
{
    public static MapRenderManager Instance => Shared.Of<MapRenderManager>();

    /// <summary>
    /// Null even after StartRender, so callers must cope without an image.
    /// </summary>
    public RenderTexture? MapRenderTexture => null;

    public void StartRender() { }

    public void EndRender() { }

    public void ChangeState(EMapState inputMapState, int width, int height) { }

    public void UpdateCamForBigMap() { }

    public void Destroy() => Shared.Forget<MapRenderManager>();
}

public sealed class CaptureScreenWhenLevelUp : Component;

public sealed class SceneLoadFactory : AbstractLoadFactory
{
    public override float Percent { get; set; }

    /// <summary>
    /// Nothing is loaded, so progress jumps from 0 to 1 within this call.
    /// </summary>
    public override void StartDownloadRes() => Percent = 1;

    public override void Destroy(string reason) { }
}
