namespace Vorn.Core;

/// <summary>Loads the current map's scene and navigation mesh.</summary>
public sealed class SceneLoadFactory : AbstractLoadFactory
{
    const float AlmostLoaded = 0.99f;

    /// <summary>Stays below 1 until the navigation mesh has loaded, since actors cannot walk without it.</summary>
    public override float Percent
    {
        get => Math.Min(SceneResManager.Instance.LoadingPercent, NavmeshManager.Instance.IsAwaitingMesh ? AlmostLoaded : 1);
        set { }
    }

    internal override string? Failure => SceneResManager.Instance.Failure ?? NavmeshManager.Instance.Failure;

    public override void StartDownloadRes()
    {
        if (DupTable.GetDupConfigByID(LevelManager.Instance.CurrentDupID) is not { } row) return;
        SceneResManager.Instance.LoadScene(row.sceneName ?? "");
        MapRenderManager.Instance.EnterScene();
        if (!string.IsNullOrEmpty(row.navName)) NavmeshManager.Instance.LoadNavRes(row.navName);
    }

    public override void Destroy(string reason)
    {
        NavmeshManager.Instance.DestroyNavRes();
        SceneResManager.Instance.UnloadScene();
    }
}
