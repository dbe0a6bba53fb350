using System.Collections.Immutable;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Loads the tables that the framework itself reads, and remembers what the scripts have answered about theirs.
/// </summary>
public sealed partial class TableManager
{
    /// <summary>In the order in which their files are asked for.</summary>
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

    /// <summary>They are loaded with the others, but the game starts without them.</summary>
    static readonly ImmutableArray<Action<Action<bool>?>> laterTables =
        [MarryTable.LoadData, MarryNickTable.LoadData, MapUnlockTable.LoadData, GradeRangeTable.LoadData];

    static readonly ImmutableArray<Action<Action>> preloadTables = [DiffLanguageResTable.LoadData, MultiLanguageTable.LoadData];

    readonly List<ExlDataRequest> missing = [];
    BaseDelegate? onConfigLoaded;

    /// <summary>Wrappers that haven't reported yet.</summary>
    int count, preloadCount;
    bool isStarting;

    public static TableManager Instance => Shared.Of<TableManager>();

    /// <summary>Once in a run, when the resources are up to date and the scripts have started.</summary>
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

    /// <summary>From now on the tables of the scripts can be read, too.</summary>
    public void OnLoginViewLoadComplete() => NotificationManager.Instance.PostCommand(NoticeCommand.LuaTableAllLoaded);

    /// <summary>
    /// The game can't start without this file, so the player is told. When he confirms, all files that are missing are asked
    /// for again, and the start-up goes on from there.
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

    /// <summary>The first screens already need the language, which decides on fonts and pictures.</summary>
    void StartWhenReady()
    {
        if (!isStarting || count > 0 || preloadCount > 0) return;
        isStarting = false;
        MainUpdate.Instance.OnAllTableLoaded();
        onConfigLoaded?.Invoke();
    }
}
