using System.Runtime.CompilerServices;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Fetches files that the game can start without, while it runs: by three tasks, one file each at a time. Others switch it off
/// while they need the network for themselves.
/// </summary>
public sealed class OpResLoadManager
{
    const int MaxThreadCount = 3;

    /// <summary>Seconds between two notes of what has come.</summary>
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

    /// <summary>The tasks take turns.</summary>
    public void AddResDownData(FileInfoData fid)
    {
        taskList[taskIndex].AddResDownData(fid);
        taskIndex = (taskIndex + 1) % taskList.Length;
    }

    public void SetOpResDownState(bool start)
    {
        foreach (var task in taskList) task.bStart = start;
    }

    /// <summary>The step of each frame.</summary>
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

    /// <summary>Notes what has come and gives up the rest.</summary>
    public void OnDestroy()
    {
        AppendPersistenToLocal();
        foreach (var task in taskList) task.Destroy();
        Shared.Forget<OpResLoadManager>();
    }
}

public sealed class OpResDownLoadTask(OpResLoadManager manager)
{
    /// <summary>Seconds before a file that failed is tried again, or a lost network would be asked in every frame.</summary>
    const float Pause = 1;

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
        // Only in this very version: an older one is what the download replaces.
        var place = LoadResPolicy.GetNeedDownPathType(file);
        if (place is ENeedDownResPathType.InPersistentHot or ENeedDownResPathType.InPersistentOp)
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
            nextTry = App.Current.Clock.RealTime + Pause;
            fileInfoDataQueue.Enqueue(fid);
        }
        IsFinish = fileInfoDataQueue.Count == 0;
    }
}

/// <summary>One download. The old file stays in use until the new one is whole.</summary>
public sealed class OpResDownLoadHelper(FileInfoData fileInfoData, BaseDelegate<FileInfoData, bool> loadedFinish)
{
    public IEnumerator<Wait?> OpResDown()
    {
        var name = fileInfoData.RelatePath;
        var address = PathManager.WebPath + name;
        using var request = App.Current.Web.GetFile(
            address, PathManager.BaseInfoPath + name, proof: Publisher.Instance.ProofOf(name));
        yield return request;
        if (request.Error.Length > 0) CustomDebug.LogError($"Error:{request.Error}({address})");
        loadedFinish(fileInfoData, request.Error.Length == 0);
    }
}
