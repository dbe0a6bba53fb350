using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Files that the game can start without: which of them are missing, and how far their download has come. All sizes are
/// kilobytes. Main thread only.
/// </summary>
sealed class OptionalFiles
{
    Task<Comparison>? comparison;
    float fetched;

    /// <summary>What the content server offers in the version in force.</summary>
    public FileInfoDic? All { get; set; }

    /// <summary>What is to be fetched from there in this run; none before that begins.</summary>
    public FileInfoDicPair? OnServer { get; private set; }

    /// <summary>How many the package has.</summary>
    public int InPackage { get; private set; }

    /// <summary>The size of what was there before this run.</summary>
    public float Held { get; private set; }

    public float ToFetch { get; private set; }

    public float Fetched
    {
        get => fetched;
        set => fetched = Math.Min(value, ToFetch);
    }

    /// <param name="held">Goes on being used while it's compared, so it's copied.</param>
    public Task Analyse(FileInfoDic? held, int inPackage)
    {
        InPackage = inPackage;
        if (held == null || All is not { Count: > 0 } wanted) return Task.CompletedTask;
        var copy = new FileInfoDic();
        foreach (var file in held.All) copy.Add(file);
        return comparison = App.Current.Work(() => DealOptionalList(copy, wanted));
    }

    public void Load()
    {
        OnServer = new FileInfoDicPair(EPairType.FromServer);
        if (comparison is not { IsCompletedSuccessfully: true }) return;
        var (missing, surplus, held) = comparison.Result;
        comparison = null;
        Held += held;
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

    static Comparison DealOptionalList(FileInfoDic held, FileInfoDic wanted)
    {
        var size = 0f;
        FileInfoCompare.CompareFileInfo(held, wanted, out var missing, out var surplus, ref size);
        return new Comparison(missing, surplus, size);
    }

    sealed record Comparison(FileInfoDic? Missing, FileInfoDic? Surplus, float Held);
}
