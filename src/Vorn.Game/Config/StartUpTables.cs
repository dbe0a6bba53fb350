using System.Collections.Immutable;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Loads the table files that the C# code reads itself, and continues start-up once all have arrived.</summary>
sealed class StartUpTables
{
    /// <summary>In request order.</summary>
    static readonly ImmutableArray<Action<Action<bool>>> startUpTables =
    [
        GuideTable.LoadData, ActorTable.LoadData, DupTable.LoadData, SkillTable.LoadData, MonsterTable.LoadData,
        ConstTable.LoadData, BuffTable.LoadData, FollowerTable.LoadData, FxTable.LoadData, SceneFxTable.LoadData,
        ExpressionTable.LoadData, FuncTable.LoadData, SnareTable.LoadData, PKRuleTable.LoadData, StoryActionTable.LoadData,
        StoryDialogTable.LoadData, StoryEntityTable.LoadData, BelongingTable.LoadData, PeakLvlTable.LoadData,
        FowingLightTable.LoadData, DressFlowLightTable.LoadData, FantasyTable.LoadData, RobotTable.LoadData,
        LoadingTable.LoadData, MorphTable.LoadData, ScreenOffsetTable.LoadData, SnatchTable.LoadData, IntrutionTable.LoadData,
        EntityTable.LoadData, SceneAITable.LoadData, MainIconTable.LoadData, CrossDressTable.LoadData, OutLineTable.LoadData,
        NameByteTable.LoadData, PatrolTable.LoadData, LangAllTextTable.LoadData,
    ];

    /// <summary>Requested with the others, but start-up does not wait for them.</summary>
    static readonly ImmutableArray<Action<Action<bool>?>> laterTables =
        [MarryTable.LoadData, MarryNickTable.LoadData, MapUnlockTable.LoadData, GradeRangeTable.LoadData];

    static readonly ImmutableArray<Action<Action>> preloadTables = [DiffLanguageResTable.LoadData, MultiLanguageTable.LoadData];

    readonly List<ExlDataRequest> missing = [];

    /// <summary>The number of tables still loading.</summary>
    int count, preloadCount;
    bool isStarting;

    public BaseDelegate? OnConfigLoaded { get; set; }

    /// <summary>Loads the language tables.</summary>
    public void Preload()
    {
        preloadCount = preloadTables.Length;
        foreach (var load in preloadTables) load(OnPreloaded);
    }

    public void OnPreloaded()
    {
        if (--preloadCount != 0) return;
        MainUpdate.Instance.OnPreloadTableLoaded();
        StartWhenReady();
    }

    public void LoadAll()
    {
        isStarting = true;
        count = startUpTables.Length;
        foreach (var load in startUpTables) load(_ => OnLoaded());
        foreach (var load in laterTables) load(null);
    }

    public void OnLoaded()
    {
        count--;
        StartWhenReady();
    }

    /// <summary>
    /// Shows an error for a file that start-up needs. When the player confirms, all missing files are requested again and
    /// start-up continues.
    /// </summary>
    public void OnFileMissing(ExlDataRequest request)
    {
        if (!isStarting && preloadCount == 0) return;
        missing.Add(request);
        MainUpdate.Instance.ShowLoadingTip(LoadingView.ELoadTipType.LoadHotFail, RequestMissing);
    }

    public void RequestMissing()
    {
        ExlDataRequest[] requests = [.. missing];
        missing.Clear();
        foreach (var request in requests) ExlDataManger.Instance.RequestExlData(request);
    }

    /// <summary>Also waits for the preload tables: the first screens need the language to pick fonts and images.</summary>
    void StartWhenReady()
    {
        if (!isStarting || count > 0 || preloadCount > 0) return;
        isStarting = false;
        MainUpdate.Instance.OnAllTableLoaded();
        OnConfigLoaded?.Invoke();
    }
}
