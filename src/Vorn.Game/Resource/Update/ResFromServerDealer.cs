using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// Downloads a version's missing files into the staging folder. A failed download is retried once automatically; after that
/// the player is prompted.
/// </summary>
public sealed class ResFromServerDealer
{
    readonly List<FileInfoData> loadingList = [];
    Queue<FileInfoData> hotResQueue = [];
    BaseDelegate? hotFinish;
    BaseDelegate<FileInfoData>? hotFail;
    int totalCount;
    bool isNetworkAvailable = true, isFailRes;

    /// <summary>A download has failed without network, when the player isn't prompted. Retried once it is back.</summary>
    bool mustRetry;

    /// <summary>Kilobytes downloaded or found already present.</summary>
    public float DownSize { get; private set; }

    /// <param name="hotFail">Called for each file whose automatic retry has failed.</param>
    /// <param name="isFail">Repair mode: also downloads files that are listed as present.</param>
    public void StartLoadRes(
        Queue<FileInfoData> hotResQueue, BaseDelegate hotFinish, BaseDelegate<FileInfoData> hotFail, bool isFail)
    {
        this.hotResQueue = hotResQueue;
        this.hotFinish = hotFinish;
        this.hotFail = hotFail;
        isFailRes = isFail;
        totalCount = hotResQueue.Count;
        if (totalCount == 0) Finish();
    }

    /// <summary>Called every frame while the network is available.</summary>
    /// <returns>Progress from 0 to 1.</returns>
    public float Update()
    {
        if (!isNetworkAvailable) return 0;
        if (mustRetry) OnFailLoad();
        if (loadingList.Count + hotResQueue.Count == 0) Finish();
        for (var free = Math.Min(hotResQueue.Count, Config.maxLoadHotResCount) - loadingList.Count; free > 0; free--)
        {
            var file = hotResQueue.Dequeue();
            loadingList.Add(file);
            DownloadFromFileInfoData(file);
        }
        return totalCount == 0 ? 1 : (float)(totalCount - loadingList.Count - hotResQueue.Count) / totalCount;
    }

    /// <summary>Restarts the downloads that were in progress when the network was lost.</summary>
    public void OnNetWorkRecover(bool isNetwork)
    {
        isNetworkAvailable = isNetwork;
        if (!isNetwork) return;
        foreach (var file in loadingList.ToArray()) DownloadFromFileInfoData(file);
    }

    /// <summary>Retries the failed downloads, at the player's request or once the network is back.</summary>
    public void OnFailLoad()
    {
        mustRetry = false;
        foreach (var file in loadingList.FindAll(static file => file.LoadingType == LoadType.Fail)) Download(file);
    }

    /// <param name="id">The stored name.</param>
    /// <param name="obj">True if the download succeeded.</param>
    public void DownHotResFinish(string id, object? obj)
    {
        if (loadingList.Find(file => file.RelatePath == id) is not { } file) return;
        if (obj is true && file.SetFinishState(true) == LoadType.Finish)
        {
            LoadResPolicy.RecordDownloaded(file);
            Complete(file);
            return;
        }
        if (obj is not true) file.SetFinishState(false);
        if (file.FailtureTime == 1) Download(file);
        else if (NetworkStateManager.Instance.IsNetworkAvailable()) PromptRetry(file);
        else mustRetry = true;
    }

    /// <summary>Forgets all files, so that the downloads still running are neither recorded nor retried.</summary>
    internal void Cancel()
    {
        loadingList.Clear();
        hotResQueue.Clear();
    }

    void DownloadFromFileInfoData(FileInfoData file)
    {
        var location = LoadResPolicy.GetNeedDownPathType(file);
        if (isFailRes || location == ENeedDownResPathType.None)
        {
            Download(file);
            return;
        }
        // Don't list an installed file as downloaded, or loaders would look for it in the download folder.
        if (location is not (ENeedDownResPathType.InPackageHot or ENeedDownResPathType.InPackageOp))
        {
            LoadResPolicy.AddTempPersistentPathToLocalInfo(file);
        }
        Complete(file);
    }

    void Download(FileInfoData file) => LoadController.Instance.LoadFromResServer(file, DownHotResFinish);

    void Complete(FileInfoData file)
    {
        loadingList.Remove(file);
        DownSize += file.FileSize;
    }

    void PromptRetry(FileInfoData file)
    {
        CustomDebug.LogError(
            $"#hotRes 热更资源下载失败 弹窗提示玩家手动请求 fileInfoData.RelatePath：{file.RelatePath},FailtureTime:{file.FailtureTime}");
        hotFail?.Invoke(file);
    }

    void Finish()
    {
        var callback = hotFinish;
        hotFinish = null;
        callback?.Invoke();
    }
}
