namespace Vorn.Core;

/// <summary>
/// Fetches the files of a version that aren't here yet. They wait beside those in use until all have come. One that fails is
/// asked for once more, then the player decides.
/// </summary>
public sealed class ResFromServerDealer
{
    readonly List<FileInfoData> loadingList = [];
    Queue<FileInfoData> hotResQueue = [];
    BaseDelegate? hotFinish;
    BaseDelegate<FileInfoData>? hotFail;
    int totalCount;
    bool isNetworkAvailable = true, isFailRes;

    /// <summary>Kilobytes that have come or were here before.</summary>
    public float DownSize { get; private set; }

    /// <param name="hotFail">Gets each file that needs the player.</param>
    /// <param name="isFail">Fetches also what seems to be here.</param>
    public void StartLoadRes(
        Queue<FileInfoData> hotResQueue, BaseDelegate hotFinish, BaseDelegate<FileInfoData> hotFail, bool isFail)
    {
        (this.hotResQueue, this.hotFinish, this.hotFail, isFailRes) = (hotResQueue, hotFinish, hotFail, isFail);
        totalCount = hotResQueue.Count;
        if (totalCount == 0) Finish();
    }

    /// <summary>The step of each frame while there is a network.</summary>
    /// <returns>How far it is, from 0 to 1.</returns>
    public float Update()
    {
        if (!isNetworkAvailable) return 0;
        if (loadingList.Count + hotResQueue.Count == 0) Finish();
        for (var free = Math.Min(hotResQueue.Count, Config.maxLoadHotResCount) - loadingList.Count; free > 0; free--)
        {
            var file = hotResQueue.Dequeue();
            loadingList.Add(file);
            DownloadFromFileInfoData(file);
        }
        return totalCount == 0 ? 1 : (float)(totalCount - loadingList.Count - hotResQueue.Count) / totalCount;
    }

    /// <summary>Asks once more for all that was on its way when the network went.</summary>
    public void OnNetWorkRecover(bool isNetwork)
    {
        isNetworkAvailable = isNetwork;
        if (!isNetwork) return;
        foreach (var file in loadingList.ToArray()) DownloadFromFileInfoData(file);
    }

    /// <summary>The player wants to try again.</summary>
    public void OnFailLoad()
    {
        foreach (var file in loadingList.FindAll(static file => file.LoadingType == LoadType.Fail)) Download(file);
    }

    /// <param name="id">The stored name.</param>
    /// <param name="obj">True when the file has come.</param>
    public void DownHotResFinish(string id, object? obj)
    {
        if (loadingList.Find(file => file.RelatePath == id) is not { } file) return;
        if (obj is true && file.SetFinishState(true) == LoadType.Finish)
        {
            LoadResPolicy.NoteArrival(file);
            Complete(file);
            return;
        }
        if (obj is not true) file.SetFinishState(false);
        if (file.FailtureTime == 1) Download(file);
        else if (NetworkStateIsGood) AskPlayer(file);
    }

    static bool NetworkStateIsGood => Net.NetworkStateManager.Instance.IsNetworkAvailable();

    void DownloadFromFileInfoData(FileInfoData file)
    {
        var place = LoadResPolicy.GetNeedDownPathType(file);
        if (isFailRes || place == ENeedDownResPathType.None)
        {
            Download(file);
            return;
        }
        // An installed one is in no list of downloads: it would be looked for among them.
        if (place is not (ENeedDownResPathType.InPackageHot or ENeedDownResPathType.InPackageOp))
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

    void AskPlayer(FileInfoData file)
    {
        CustomDebug.LogError(
            $"#hotRes 热更资源下载失败 弹窗提示玩家手动请求 fileInfoData.RelatePath：{file.RelatePath},FailtureTime:{file.FailtureTime}");
        hotFail?.Invoke(file);
    }

    void Finish()
    {
        var waiting = hotFinish;
        hotFinish = null;
        waiting?.Invoke();
    }
}
