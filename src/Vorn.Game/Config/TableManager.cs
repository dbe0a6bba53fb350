using System.Collections.Immutable;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Loads the tables that the C# code reads itself, and caches fields of the tables stored in Lua.
/// </summary>
public sealed partial class TableManager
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
    BaseDelegate? onConfigLoaded;

    /// <summary>The number of tables still loading.</summary>
    int count, preloadCount;
    bool isStarting;

    public static TableManager Instance => Shared.Of<TableManager>();

    /// <summary>Called once per run, after the hot update has finished and the scripts have started.</summary>
    public void OnResUpdateCompleted(BaseDelegate onLoaded)
    {
        onConfigLoaded = onLoaded;
        MultiLanguageManager.Instance.Init();
        PreloadTable();
        LoadAllTable();
    }

    public void LoadAllTable()
    {
        isStarting = true;
        count = startUpTables.Length;
        foreach (var load in startUpTables) load(OnSingleFinish);
        foreach (var load in laterTables) load(null);
    }

    public void OnSingleFinish(bool finish)
    {
        count--;
        StartWhenReady();
    }

    public void PreloadTable()
    {
        preloadCount = preloadTables.Length;
        foreach (var load in preloadTables) load(OnPreloadTableFinish);
    }

    public void OnPreloadTableFinish()
    {
        if (--preloadCount != 0) return;
        MainUpdate.Instance.OnPreloadTableLoaded();
        StartWhenReady();
    }

    /// <summary>Announces that the tables stored in Lua are now readable too.</summary>
    public void OnLoginViewLoadComplete() => NotificationManager.Instance.PostCommand(NoticeCommand.LuaTableAllLoaded);

    /// <summary>
    /// Shows an error for a file that start-up needs. When the player confirms, all missing files are requested again and
    /// start-up continues.
    /// </summary>
    internal void OnFileMissing(ExlDataRequest request)
    {
        if (!isStarting && preloadCount == 0) return;
        missing.Add(request);
        MainUpdate.Instance.ShowLoadingTip(LoadingView.ELoadTipType.LoadHotFail, RequestMissing);
    }

    internal void RequestMissing()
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
        onConfigLoaded?.Invoke();
    }
}
