namespace Vorn.Core;

/// <summary>Loads the current map's node data and hands it to the <see cref="DupDataManager"/>.</summary>
public sealed class DupLoadFactory : AbstractLoadFactory
{
    MapAsset? nodeData;

    public override float Percent { get; set; }

    internal override string? Failure => nodeData is { HasEnded: true } && Percent < 1 ? $"副本配置:{nodeData.Path}获取不到" : null;

    public override void StartDownloadRes()
    {
        if (DupTable.GetDupConfigByID(LevelManager.Instance.CurrentDupID) is not { } row) return;
        nodeData = new MapAsset(PathManager.DupConfigRelatePath(row.configName ?? ""));
        nodeData.Request(ConfigLoaded);
    }

    /// <summary>Any asset other than node data leaves the progress at 0, which <see cref="Failure"/> reports.</summary>
    public void ConfigLoaded(string name, object? obj)
    {
        if (obj is not CopyConfig { copyVOData: { } nodes }) return;
        DupDataManager.Instance.Init(nodes);
        Percent = 1;
    }

    public override void Destroy(string reason)
    {
        nodeData?.Release();
        nodeData = null;
        DupDataManager.Instance.Destroy();
    }
}
