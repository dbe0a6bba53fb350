using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Tracks the files that the game can start without: which are missing, and their download progress. All sizes are in
/// kilobytes. Main thread only.
/// </summary>
sealed class OptionalFiles
{
    Task<Comparison>? comparison;
    float fetched;

    /// <summary>The content server's optional files for the current version.</summary>
    public FileInfoDic? All { get; set; }

    /// <summary>The files to download in this run; null until <see cref="Load"/> is called.</summary>
    public FileInfoDicPair? OnServer { get; private set; }

    /// <summary>The number of optional files in the installed package.</summary>
    public int InPackage { get; private set; }

    /// <summary>The total size of the files downloaded in earlier runs.</summary>
    public float ExistingSize { get; private set; }

    public float ToFetch { get; private set; }

    public float Fetched
    {
        get => fetched;
        set => fetched = Math.Min(value, ToFetch);
    }

    /// <param name="local">Copied, because the main thread keeps using it during the comparison.</param>
    public Task Analyse(FileInfoDic? local, int inPackage)
    {
        InPackage = inPackage;
        if (local == null || All is not { Count: > 0 } wanted) return Task.CompletedTask;
        var copy = new FileInfoDic();
        foreach (var file in local.All) copy.Add(file);
        return comparison = App.Current.RunInBackground(() => DealOptionalList(copy, wanted));
    }

    public void Load()
    {
        OnServer = new FileInfoDicPair(EPairType.FromServer);
        if (comparison is not { IsCompletedSuccessfully: true }) return;
        var (missing, surplus, local) = comparison.Result;
        comparison = null;
        ExistingSize += local;
        foreach (var file in surplus?.All ?? []) LoadResPolicy.RemovePersistentOpResInfo(file);
        if (missing is not { Count: > 0 }) return;
        LoadResPolicy.WritePersistenToLocal();
        OpResLoadManager.Instance.Init();
        foreach (var file in missing.All)
        {
            if (LoadResPolicy.GetNeedDownPathType(file) != ENeedDownResPathType.None) continue;
            ToFetch += file.FileSize;
            OnServer.AddOp(file);
            OpResLoadManager.Instance.AddResDownData(file);
        }
        if (ToFetch > 0) OpResLoadManager.Instance.SetOpResDownState(true);
    }

    static Comparison DealOptionalList(FileInfoDic local, FileInfoDic wanted)
    {
        var size = 0f;
        FileInfoCompare.CompareFileInfo(local, wanted, out var missing, out var surplus, ref size);
        return new Comparison(missing, surplus, size);
    }

    sealed record Comparison(FileInfoDic? Missing, FileInfoDic? Surplus, float ExistingSize);
}
