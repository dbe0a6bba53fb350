using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Schedules file loads, with a concurrency limit that depends on the game state. Jobs start in queue order; low-priority
/// jobs start only while no normal jobs are queued. The asset caches then run their callbacks, so a local asset is delivered
/// in the frame in which its job starts.
/// </summary>
// Updates right after the managers, which make most of the requests.
[FrameOrder(Update = int.MinValue + 1)]
public sealed class LoadController : Component
{
    /// <summary>
    /// Seconds per frame spent starting jobs. Jobs read local files synchronously, so starting hundreds at once would stall the
    /// frame.
    /// </summary>
    const double StartTimeBudget = 0.002;

    /// <summary>The same while the loading screen shows, where the wait matters more than the frame rate.</summary>
    const double LoadingScreenTimeBudget = 0.02;

    readonly List<LoadHelper> lowPriorityResList = [], normalPriorityList = [];
    int currentCount;

    public static LoadController Instance
    {
        get
        {
            var shared = Shared.Of<Scheduling>();
            if (!shared.Controller.Exists()) shared.Controller = MainUpdate.Instance.AddComponent<LoadController>();
            return shared.Controller;
        }
    }

    /// <summary>The maximum number of concurrent normal-priority jobs.</summary>
    public int CountAtOnce =>
        LevelManager.Instance.IsCheckingRes ? Config.countInDownloadRes
        : LevelManager.Instance.IsRunning ? Config.countInRunning
        : Config.countInLoading;

    // Stored outside this component: the caches outlive it, since it is destroyed with the root object.
    static List<AbstractBaseLab> Labs => Shared.Of<Scheduling>().Labs;

    /// <summary>Opens a bundle and passes it to the callback.</summary>
    public string LoadAssetBundleRes(string path, LoadResFinishDelegate? doFinish)
    {
        Enqueue(new AssetBundleLoadHelper(path, doFinish));
        return path;
    }

    /// <inheritdoc cref="TextAssetLoadHelper"/>
    /// <param name="path">Without extension.</param>
    public string LoadTextFileAsset(string path, LoadResFinishDelegate? doFinish, ResExtType extType, bool bDecrypt)
    {
        Enqueue(new TextAssetLoadHelper(path, doFinish, extType, bDecrypt));
        return path;
    }

    /// <summary>Queues a job with normal priority.</summary>
    internal void Enqueue(LoadHelper job) => normalPriorityList.Add(job);

    /// <summary>Downloads and decrypts a text file from the content server, ignoring local copies.</summary>
    internal void FetchTextFile(string path, LoadResFinishDelegate doFinish, ResExtType extType) =>
        Enqueue(new TextAssetLoadHelper(path, doFinish, extType, bDecrypt: false) { SkipsLocalFiles = true });

    /// <inheritdoc cref="ResServerLoadHelper"/>
    public string LoadFromResServer(FileInfoData fid, LoadResFinishDelegate? doFinish)
    {
        fid.LoadingType = LoadType.Loading;
        lowPriorityResList.Add(new ResServerLoadHelper(fid.RelatePath, doFinish));
        return fid.RelatePath;
    }

    /// <inheritdoc cref="TextAssetLoadContentHelper"/>
    public string LoadTextContentFileAsset(string path, LoadResFinishDelegate? doFinish, string? savePath = null)
    {
        Start(new TextAssetLoadContentHelper(path, doFinish, savePath ?? "").StartDown());
        return path;
    }

    /// <inheritdoc cref="TextureLoadHelper"/>
    public string LoadTextureFileAsset(string path, LoadResFinishDelegate? doFinish, string? savePath = null)
    {
        Start(new TextureLoadHelper(path, doFinish, savePath ?? "").StartDown());
        return path;
    }

    /// <inheritdoc cref="ScriptFiles.Read"/>
    public byte[]? LoadLuaSyn(string url) => ScriptFiles.Read(url);

    public void RegiestLab(AbstractBaseLab lab) => Labs.Add(lab); // sic

    /// <summary>Unloads the unreferenced assets of all caches.</summary>
    public void ClearUnuseRes()
    {
        foreach (var lab in Labs.ToArray()) lab.ClearUnuseRes(true);
    }

    /// <summary>Drops low-priority jobs. Running jobs continue but no longer count toward the concurrency limit.</summary>
    public void OnReset()
    {
        foreach (var job in normalPriorityList) job.IsCounted = false;
        lowPriorityResList.Clear();
        currentCount = 0;
    }

    protected override void OnUpdate()
    {
        if (normalPriorityList.Count > 0)
        {
            Advance(normalPriorityList, CountAtOnce);
            Advance(lowPriorityResList, 0);
        }
        else
        {
            Advance(lowPriorityResList, Config.lowPriorityCountAtOnce);
        }
        // Indexed loop: a callback may register a new cache.
        var labs = Labs;
        for (var i = 0; i < labs.Count; i++) labs[i].Update();
    }

    /// <summary>Queues a paused job again after its pause, behind the jobs that have been queued meanwhile.</summary>
    IEnumerator<Wait?> Resume(LoadHelper job, List<LoadHelper> jobs)
    {
        yield return job.Pause;
        job.Pause = null;
        jobs.Add(job);
    }

    /// <summary>
    /// Removes finished and paused jobs and starts waiting jobs in order, until the concurrency or time budget runs out.
    /// </summary>
    void Advance(List<LoadHelper> jobs, int budget)
    {
        int next = 0, kept = 0;
        var seconds = MainUpdate.Instance.IsShowLoading() ? LoadingScreenTimeBudget : StartTimeBudget;
        var deadline = App.Clock.ElapsedInFrame + seconds;
        for (; next < jobs.Count; next++)
        {
            var job = jobs[next];
            if (job.HasEnded || job.Pause != null)
            {
                if (job.IsCounted) currentCount--;
                job.IsCounted = false;
                if (job.Pause != null) Start(Resume(job, jobs));
                continue;
            }
            if (job.currentState == EDownloadState.wait)
            {
                if (currentCount >= budget || App.Clock.ElapsedInFrame > deadline) break;
                currentCount++;
                job.IsCounted = true;
                Start(job.StartDown());
            }
            jobs[kept++] = job;
        }
        jobs.RemoveRange(kept, next - kept);
    }

    sealed class Scheduling
    {
        public LoadController? Controller;
        public readonly List<AbstractBaseLab> Labs = [];
    }
}
