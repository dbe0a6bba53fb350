using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The numbers that the game is tuned by. The constants table, the server and the host replace some of them while it runs.
/// </summary>
public static class Config
{
    public const int maxLoadHotResCount = 10;
    public const float resJumpTime = 15;

    const int AttackSpeedRow = 2009, AttackSpeedPowerRow = 2010;

    public static ref float maxGCTime => ref Now.maxGCTime;
    public static ref float lowMemoryGCTime => ref Now.lowMemoryGCTime;
    public static ref float minGCMemory => ref Now.minGCMemory;
    public static ref float maxUseGCMemory => ref Now.maxUseGCMemory;

    public static ref string version => ref Now.version;
    public static ref string versionSecondLine => ref Now.versionSecondLine;
    public static ref string packageVersion => ref Now.packageVersion;
    public static ref string targetVersion => ref Now.targetVersion;
    public static ref int pkgVersionCode => ref Now.pkgVersionCode;
    public static ref string lbVersionCode => ref Now.lbVersionCode;
    public static ref string optionalPath => ref Now.optionalPath;
    public static ref string hot => ref Now.hot;
    public static ref bool bOpAnalyse => ref Now.bOpAnalyse;
    public static ref bool bOpDown => ref Now.bOpDown;
    public static ref int LoadingTimeoutTime => ref Now.LoadingTimeoutTime;
    public static ref int countInLoading => ref Now.countInLoading;
    public static ref int countInRunning => ref Now.countInRunning;
    public static ref int countInDownloadRes => ref Now.countInDownloadRes;
    public static ref int lowPriorityCountAtOnce => ref Now.lowPriorityCountAtOnce;
    public static ref float resProfilseDestroyWaitTime => ref Now.resProfilseDestroyWaitTime; // sic
    public static ref float resProfilseDestoryCheckTime => ref Now.resProfilseDestoryCheckTime; // sic
    public static ref short transferSceneTime => ref Now.transferSceneTime;
    public static ref int defaltLODLevel => ref Now.defaltLODLevel; // sic
    public static ref int httpThreadNum => ref Now.httpThreadNum;
    public static ref int NeedDeviceMemery => ref Now.NeedDeviceMemery; // sic

    public static ref bool hasBanner => ref Now.hasBanner;
    public static ref int bannerHeight => ref Now.bannerHeight;
    public static ref float offsetPercent => ref Now.offsetPercent;
    public static ref int bottomHeight => ref Now.bottomHeight;

    public static ref float createActorDis => ref Now.createActorDis;
    public static ref float outSideMulti => ref Now.outSideMulti;
    public static ref float createActorDT => ref Now.createActorDT;
    public static ref float destroyActorDT => ref Now.destroyActorDT;
    public static ref int maxUpdateActorPerFrame => ref Now.maxUpdateActorPerFrame;
    public static ref int maxUpdateActorModelFrame => ref Now.maxUpdateActorModelFrame;
    public static ref int maxEntityCount => ref Now.maxEntityCount;
    public static ref float playerAutoFindTargetDis => ref Now.playerAutoFindTargetDis;
    public static ref float playerAIUdpateDT => ref Now.playerAIUdpateDT; // sic
    public static ref float tabLockTime => ref Now.tabLockTime;
    public static ref float aiFightChangeTarget => ref Now.aiFightChangeTarget;
    public static ref float toFindTime => ref Now.toFindTime;
    public static ref float delayFindItemTime => ref Now.delayFindItemTime;
    public static ref int rushGroupID => ref Now.rushGroupID;
    public static ref float RushDisParm => ref Now.RushDisParm;
    public static ref float RushStartDis => ref Now.RushStartDis;
    public static ref float flyRiderMountID => ref Now.flyRiderMountID;
    public static ref float riderHeight => ref Now.riderHeight;
    public static ref float flyRiderHeight => ref Now.flyRiderHeight;
    public static ref float navClampDis => ref Now.navClampDis;
    public static ref short specialTitleId => ref Now.specialTitleId;

    public static ref float defaultCamDisMulti => ref Now.defaultCamDisMulti;
    public static ref float smallMapSize => ref Now.smallMapSize;
    public static ref float bigMapSize => ref Now.bigMapSize;
    public static ref float bigMapOffectScale => ref Now.bigMapOffectScale; // sic
    public static ref int guideBlack => ref Now.guideBlack;
    public static ref int guideTriggerLevel => ref Now.guideTriggerLevel;
    public static ref string guideFXName => ref Now.guideFXName;
    public static ref int maxQueueTextLength => ref Now.maxQueueTextLength;
    public static ref bool isReplaceBlank => ref Now.isReplaceBlank;
    public static ref float rawImageMaxSize => ref Now.rawImageMaxSize;
    public static ref int maxSceneNodePerFrame => ref Now.maxSceneNodePerFrame;
    public static ref int maxSceneGOLevelPerFrame => ref Now.maxSceneGOLevelPerFrame;
    public static ref int maxShowSceneRequestPerFrame => ref Now.maxShowSceneRequestPerFrame;

    public static ref int maxProtoID => ref Now.maxProtoID;
    public static ref int maxProtoToDealPerFrame => ref Now.maxProtoToDealPerFrame;
    public static ref float requestLastTime => ref Now.requestLastTime;
    public static ref int GmEnable => ref Now.GmEnable;

    public static string PlatForm => "android";

    /// <summary>The content server's folder for what is being fetched.</summary>
    public static string resServerLevelPath => LevelManager.Instance.IsCheckingRes ? hot : optionalPath;

    /// <summary>Seconds.</summary>
    public static float ActorInPoolClearTime => Now.ActorInPoolClearTime ??= QualityUtils.IsLowMem ? 80 : 100;

    /// <summary>Seconds.</summary>
    public static float GoInSceneClearTime => Now.GoInSceneClearTime ??= QualityUtils.IsLowMem ? 5 : 15;

    /// <summary>The lowest and the highest attack speed.</summary>
    public static float[] AttackSpeedRange
    {
        get
        {
            var range = Now.AttackSpeedRange;
            if (range[0] != 0 && range[1] != 0) return range;
            var bounds = ConstTable.GetContentByID(AttackSpeedRow) is ['[', .., ']'] list ? list.JsonSimpleDecode() : null;
            range[0] = Read(bounds?.ElementAtOrDefault(0)) ?? 5000;
            range[1] = Read(bounds?.ElementAtOrDefault(1)) ?? 15000;
            return range;
        }
    }

    /// <summary>The exponent that turns attack speed into the pace of its motions.</summary>
    public static float AttackSpeedPowNum
    {
        get
        {
            ref var power = ref Now.AttackSpeedPower;
            if (power == 0) power = Read(ConstTable.GetContentByID(AttackSpeedPowerRow)) * 0.0001f ?? 0.5f;
            return power;
        }
    }

    static ConfigValues Now => Shared.Of<ConfigValues>();

    static uint? Read(string? text) =>
        uint.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}
