using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Reads the files of the game, no more at a time than what it's doing allows. Jobs start in the order in which they were
/// queued, those of low priority only while no others are queued. Then the asset caches hand out what has arrived, so an
/// asset that lies on this machine is there in the frame in which its job starts.
/// </summary>
// Right behind the managers, which ask for most of it.
[FrameOrder(Update = int.MinValue + 1)]
public sealed class LoadController : Component
{
    /// <summary>
    /// Seconds of a frame in which jobs are started. Each reads at once what lies on this machine, and the picture must not
    /// halt for hundreds of them.
    /// </summary>
    const double LongestStart = 0.002;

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

    /// <summary>How many jobs of normal priority may run.</summary>
    public int CountAtOnce =>
        LevelManager.Instance.IsCheckingRes ? Config.countInDownloadRes
        : LevelManager.Instance.IsRunning ? Config.countInRunning
        : Config.countInLoading;

    // The caches outlive this component, which goes with the root object.
    static List<AbstractBaseLab> Labs => Shared.Of<Scheduling>().Labs;

    /// <summary>Opens a bundle; the callback gets it.</summary>
    public string LoadAssetBundleRes(string path, LoadResFinishDelegate? doFinish)
    {
        normalPriorityList.Add(new AssetBundleLoadHelper(path, doFinish));
        return path;
    }

    /// <inheritdoc cref="TextAssetLoadHelper"/>
    /// <param name="path">Without extension.</param>
    public string LoadTextFileAsset(string path, LoadResFinishDelegate? doFinish, ResExtType extType, bool bDecrypt)
    {
        normalPriorityList.Add(new TextAssetLoadHelper(path, doFinish, extType, bDecrypt));
        return path;
    }

    /// <summary>Loads and decrypts a text file from the content server, whatever this machine has.</summary>
    internal void FetchTextFile(string path, LoadResFinishDelegate doFinish, ResExtType extType) =>
        normalPriorityList.Add(new TextAssetLoadHelper(path, doFinish, extType, bDecrypt: false) { SkipsLocalFiles = true });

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

    /// <summary>Has all caches give up what nobody holds.</summary>
    public void ClearUnuseRes()
    {
        foreach (var lab in Labs.ToArray()) lab.ClearUnuseRes(true);
    }

    /// <summary>Drops the jobs of low priority. What runs goes on but no longer takes a part of the budget.</summary>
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
        // One may come up while another hands out its assets.
        var labs = Labs;
        for (var i = 0; i < labs.Count; i++) labs[i].Update();
    }

    /// <summary>Lets go of jobs that have ended and starts waiting ones, up to the first that the budget doesn't allow.</summary>
    void Advance(List<LoadHelper> jobs, int budget)
    {
        int next = 0, kept = 0;
        var start = App.Clock.FrameTime;
        for (; next < jobs.Count; next++)
        {
            var job = jobs[next];
            if (job.HasEnded)
            {
                if (job.IsCounted) currentCount--;
                continue;
            }
            if (job.currentState == EDownloadState.wait)
            {
                if (currentCount >= budget || App.Clock.FrameTime - start > LongestStart) break;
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
