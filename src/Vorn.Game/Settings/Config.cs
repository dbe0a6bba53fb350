/*
 * Holds the game's tuning numbers, flags and version strings behind static members. The ref
 * properties lead straight to the fields of one shared ConfigValues object, so an assignment
 * anywhere is seen by the next reader. The clear times and attack speed values are instead worked
 * out on first use, from the device's memory class and the constants table, and then kept in the
 * same object. A fallback is kept like a parsed value, so the table must be loaded before the
 * attack speed values are first read.
 */
using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Tuning values. The constants table, the server and the host override some of them at run time.
/// </summary>
public static class Config
{
    /// <summary>
    /// Unlike the ref properties, constants can't be overridden at run time. Their values are also
    /// compiled into the assemblies that use them, so those need a rebuild after a change.
    /// </summary>
    public const int maxLoadHotResCount = 10;
    public const float resJumpTime = 15;

    /// <summary>
    /// Row ids in the constants table. The first row holds a bracketed pair of whole numbers, the
    /// second a single whole number in ten-thousandths.
    /// </summary>
    const int AttackSpeedRow = 2009, AttackSpeedPowerRow = 2010;

    /// <summary>
    /// Returning by ref makes plain assignment work without a setter: Config.maxGCTime = 0 writes
    /// the ConfigValues field itself. A ref local taken from such a property stays bound to the
    /// object it came from, while the property looks the object up on each access.
    /// </summary>
    public static ref float maxGCTime => ref Values.maxGCTime;
    public static ref float lowMemoryGCTime => ref Values.lowMemoryGCTime;
    public static ref float minGCMemory => ref Values.minGCMemory;
    public static ref float maxUseGCMemory => ref Values.maxUseGCMemory;

    public static ref string version => ref Values.version;
    public static ref string versionSecondLine => ref Values.versionSecondLine;
    public static ref string packageVersion => ref Values.packageVersion;
    public static ref string targetVersion => ref Values.targetVersion;
    public static ref int pkgVersionCode => ref Values.pkgVersionCode;
    public static ref string lbVersionCode => ref Values.lbVersionCode;
    /// <summary>
    /// One of the two folders that resServerLevelPath picks from: hot while LevelManager is
    /// checking resources, this one otherwise. With the initial values the result is "hot" or
    /// "optional".
    /// </summary>
    public static ref string optionalPath => ref Values.optionalPath;
    public static ref string hot => ref Values.hot;
    public static ref bool bOpAnalyse => ref Values.bOpAnalyse;
    public static ref bool bOpDown => ref Values.bOpDown;
    public static ref int LoadingTimeoutTime => ref Values.LoadingTimeoutTime;
    public static ref int countInLoading => ref Values.countInLoading;
    public static ref int countInRunning => ref Values.countInRunning;
    public static ref int countInDownloadRes => ref Values.countInDownloadRes;
    public static ref int lowPriorityCountAtOnce => ref Values.lowPriorityCountAtOnce;
    public static ref float resProfilseDestroyWaitTime => ref Values.resProfilesDestroyWaitTime; // sic
    public static ref float resProfilseDestoryCheckTime => ref Values.resProfilesDestroyCheckTime; // sic
    public static ref short transferSceneTime => ref Values.transferSceneTime;
    /// <summary>
    /// GameSetting.LoadSetting passes this on as the default display level, so an override has to
    /// be in place before that call.
    /// </summary>
    public static ref int defaltLODLevel => ref Values.defaultLODLevel; // sic
    public static ref int httpThreadNum => ref Values.httpThreadNum;
    public static ref int NeedDeviceMemery => ref Values.NeedDeviceMemory; // sic

    public static ref bool hasBanner => ref Values.hasBanner;
    public static ref int bannerHeight => ref Values.bannerHeight;
    public static ref float offsetPercent => ref Values.offsetPercent;
    public static ref int bottomHeight => ref Values.bottomHeight;

    public static ref float createActorDis => ref Values.createActorDis;
    public static ref float outSideMulti => ref Values.outSideMulti;
    public static ref float createActorDT => ref Values.createActorDT;
    public static ref float destroyActorDT => ref Values.destroyActorDT;
    public static ref int maxUpdateActorPerFrame => ref Values.maxUpdateActorPerFrame;
    public static ref int maxUpdateActorModelFrame => ref Values.maxUpdateActorModelFrame;
    public static ref int maxEntityCount => ref Values.maxEntityCount;
    /// <summary>
    /// Also the range within which WorshipManager keeps a statue selected: at 10, a statue exactly
    /// 10 away stays selected and one at 10.5 is dropped.
    /// </summary>
    public static ref float playerAutoFindTargetDis => ref Values.playerAutoFindTargetDis;
    public static ref float playerAIUdpateDT => ref Values.playerAIUpdateDT; // sic
    public static ref float tabLockTime => ref Values.tabLockTime;
    public static ref float aiFightChangeTarget => ref Values.aiFightChangeTarget;
    public static ref float toFindTime => ref Values.toFindTime;
    public static ref float delayFindItemTime => ref Values.delayFindItemTime;
    public static ref int rushGroupID => ref Values.rushGroupID;
    public static ref float RushDisParm => ref Values.RushDisParam;
    public static ref float RushStartDis => ref Values.RushStartDis;
    public static ref float flyRiderMountID => ref Values.flyRiderMountID;
    public static ref float riderHeight => ref Values.riderHeight;
    public static ref float flyRiderHeight => ref Values.flyRiderHeight;
    public static ref float navClampDis => ref Values.navClampDis;
    public static ref short specialTitleId => ref Values.specialTitleId;

    public static ref float defaultCamDisMulti => ref Values.defaultCamDisMulti;
    public static ref float smallMapSize => ref Values.smallMapSize;
    public static ref float bigMapSize => ref Values.bigMapSize;
    public static ref float bigMapOffectScale => ref Values.bigMapOffsetScale; // sic
    public static ref int guideBlack => ref Values.guideBlack;
    public static ref int guideTriggerLevel => ref Values.guideTriggerLevel;
    public static ref string guideFXName => ref Values.guideFXName;
    public static ref int maxQueueTextLength => ref Values.maxQueueTextLength;
    public static ref bool isReplaceBlank => ref Values.isReplaceBlank;
    public static ref float rawImageMaxSize => ref Values.rawImageMaxSize;
    public static ref int maxSceneNodePerFrame => ref Values.maxSceneNodePerFrame;
    public static ref int maxSceneGOLevelPerFrame => ref Values.maxSceneGOLevelPerFrame;
    public static ref int maxShowSceneRequestPerFrame => ref Values.maxShowSceneRequestPerFrame;

    public static ref int maxProtoID => ref Values.maxProtoID;
    public static ref int maxProtoToDealPerFrame => ref Values.maxProtoToDealPerFrame;
    public static ref float requestLastTime => ref Values.requestLastTime;
    public static ref int GmEnable => ref Values.GmEnable;

    /// <summary>
    /// Not backed by ConfigValues, so this can't be overridden at run time.
    /// </summary>
    public static string PlatForm => "android";

    /// <summary>The content server folder for the current download: hot update or optional resources.</summary>
    public static string resServerLevelPath => LevelManager.Instance.IsCheckingRes ? hot : optionalPath;

    /// <summary>Seconds.</summary>
    public static float ActorInPoolClearTime => Values.ActorInPoolClearTime ??= QualityUtils.IsLowMem ? 80 : 100;

    /// <summary>Seconds.</summary>
    public static float GoInSceneClearTime => Values.GoInSceneClearTime ??= QualityUtils.IsLowMem ? 5 : 15;

    /// <summary>The lowest and the highest attack speed.</summary>
    public static float[] AttackSpeedRange
    {
        get
        {
            // This is the cached array itself, not a copy, so a caller that writes to it changes
            // the range for everyone.
            var range = Values.AttackSpeedRange;
            // Zero marks a bound that hasn't been read yet. A table row with a 0 in it is
            // therefore parsed again on each access.
            if (range[0] != 0 && range[1] != 0) return range;
            // The pattern needs both brackets, so a null, empty or unbracketed row leaves bounds
            // null and both defaults apply.
            var bounds = ConstTable.GetContentByID(AttackSpeedRow) is ['[', .., ']'] list ? list.JsonSimpleDecode() : null;
            // Each bound falls back on its own: "[6000,9000]" gives 6000 and 9000, while "[6000]"
            // gives 6000 and 15000.
            range[0] = ParseUInt(bounds?.ElementAtOrDefault(0)) ?? 5000;
            range[1] = ParseUInt(bounds?.ElementAtOrDefault(1)) ?? 15000;
            return range;
        }
    }

    /// <summary>The exponent that converts attack speed to animation speed.</summary>
    public static float AttackSpeedPowNum
    {
        get
        {
            // The ref local makes the assignment below fill the shared field, so later reads skip
            // the table.
            ref var power = ref Values.AttackSpeedPower;
            // The null from a failed parse passes through the multiplication and only then becomes
            // 0.5. A row of "7500" gives 0.75.
            if (power == 0) power = ParseUInt(ConstTable.GetContentByID(AttackSpeedPowerRow)) * 0.0001f ?? 0.5f;
            return power;
        }
    }

    static ConfigValues Values => Shared.Of<ConfigValues>();

    /// <summary>
    /// Accepts surrounding spaces and a plus sign, but not "-1", "1.5" or "1,000". Null or
    /// unreadable text gives null, which lets callers tell a missing number from a real 0. The
    /// invariant culture keeps the result independent of the device's language.
    /// </summary>
    static uint? ParseUInt(string? text) =>
        uint.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}
