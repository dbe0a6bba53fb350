using System.Runtime.CompilerServices;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Downloads optional files in the background, using three tasks that each fetch one file at a time. Other systems pause it
/// while they need the bandwidth.
/// </summary>
public sealed class OpResLoadManager
{
    const int MaxThreadCount = 3;

    /// <summary>Seconds between saves of the download progress.</summary>
    const long MaxThreadDownTime = 30;

    readonly StringBuilder opTaskDownInfo = new();
    OpResDownLoadTask[] taskList = [];
    int taskIndex;
    float lastOpSaveTime;

    public static OpResLoadManager Instance => Shared.Of<OpResLoadManager>();

    public bool IsFinish => Array.TrueForAll(taskList, static task => task.IsFinish);

    public void Init()
    {
        opTaskDownInfo.Clear();
        taskIndex = 0;
        taskList = [.. Enumerable.Range(0, MaxThreadCount).Select(_ => new OpResDownLoadTask(this))];
    }

    /// <summary>Assigns files to the tasks round-robin.</summary>
    public void AddResDownData(FileInfoData fid)
    {
        taskList[taskIndex].AddResDownData(fid);
        taskIndex = (taskIndex + 1) % taskList.Length;
    }

    public void SetOpResDownState(bool start)
    {
        foreach (var task in taskList) task.bStart = start;
    }

    /// <summary>Called every frame.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (taskList.Length == 0 || MainUpdate.Instance.bPause) return;
        if (IsFinish)
        {
            LoadResPolicy.OpResDownFinish();
            OnDestroy();
            return;
        }
        foreach (var task in taskList) task.RunTask();
        var now = App.Current.Clock.RealTime;
        if (now - lastOpSaveTime < MaxThreadDownTime) return;
        AppendPersistenToLocal();
        lastOpSaveTime = now;
    }

    public void AppenOpDownInfo(FileInfoData fid) => opTaskDownInfo.Append(fid.Line); // sic

    public void AppendPersistenToLocal()
    {
        LoadResPolicy.AppendPersistenToLocal(opTaskDownInfo.ToString());
        opTaskDownInfo.Clear();
    }

    /// <summary>Saves the progress and abandons the remaining downloads.</summary>
    public void OnDestroy()
    {
        AppendPersistenToLocal();
        foreach (var task in taskList) task.Destroy();
        Shared.Forget<OpResLoadManager>();
    }
}

public sealed class OpResDownLoadTask(OpResLoadManager manager)
{
    /// <summary>Seconds before a failed file is retried. Without the delay, an offline client would retry every frame.</summary>
    const float RetryDelay = 1;

    readonly Queue<FileInfoData> fileInfoDataQueue = [];
    bool downFlag, isDestroyed;
    float nextTry;

    public bool bStart { get; set; }

    public bool IsFinish { get; private set; }

    public void AddResDownData(FileInfoData fid)
    {
        if (!fileInfoDataQueue.Contains(fid)) fileInfoDataQueue.Enqueue(fid);
    }

    public void RunTask()
    {
        if (downFlag) return;
        IsFinish = fileInfoDataQueue.Count == 0;
        if (IsFinish || !bStart) return;
        if (fileInfoDataQueue.Peek().LoadingType == LoadType.Fail && App.Current.Clock.RealTime < nextTry) return;
        var file = fileInfoDataQueue.Dequeue();
        // Skip the download only if this exact version is present; an older version must be replaced.
        var location = LoadResPolicy.GetNeedDownPathType(file);
        if (location is ENeedDownResPathType.InPersistentHot or ENeedDownResPathType.InPersistentOp)
        {
            LoadResPolicy.AddPersistentPathToLocalInfo(file.RelatePath, bOpCount: true);
            return;
        }
        downFlag = true;
        file.LoadingType = LoadType.Loading;
        MainUpdate.Instance.Start(new OpResDownLoadHelper(file, OnDownFinish).OpResDown());
    }

    internal void Destroy()
    {
        isDestroyed = true;
        fileInfoDataQueue.Clear();
    }

    void OnDownFinish(FileInfoData fid, bool isSucceed)
    {
        downFlag = false;
        if (isDestroyed) return;
        if (isSucceed)
        {
            manager.AppenOpDownInfo(fid);
            LoadResPolicy.AddPersistentPathToLocalInfo(fid.RelatePath, bOpCount: true);
        }
        else
        {
            fid.SetFinishState(false);
            nextTry = App.Current.Clock.RealTime + RetryDelay;
            fileInfoDataQueue.Enqueue(fid);
        }
        IsFinish = fileInfoDataQueue.Count == 0;
    }
}

/// <summary>Downloads one file. The old file stays in use until the new file is complete.</summary>
public sealed class OpResDownLoadHelper(FileInfoData fileInfoData, BaseDelegate<FileInfoData, bool> loadedFinish)
{
    public IEnumerator<Wait?> OpResDown()
    {
        var name = fileInfoData.RelatePath;
        var url = PathManager.WebPath + name;
        using var request = App.Current.Web.GetFile(
            url, PathManager.BaseInfoPath + name, checksum: Publisher.Instance.ProofOf(name));
        yield return request;
        if (request.Error.Length > 0) CustomDebug.LogError($"Error:{request.Error}({url})");
        loadedFinish(fileInfoData, request.Error.Length == 0);
    }
}
