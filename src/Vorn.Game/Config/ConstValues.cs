/*
 * Holds the raw constant rows and the values parsed from them. ConstTable assigns contents and
 * then calls Read, which looks up each constant through ConstText and ConstTable, and so comes
 * back to contents; that order is required. Read also overwrites static settings in Config and
 * passes display limits to ActorManager, so loading has effects outside this object.
 */
using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>The parsed values behind <see cref="ConstTable"/>. The initial values apply until the table is loaded.</summary>
sealed class ConstValues : TableRows
{
    const int ArenaRow = 94908;

    /// <summary>The number of display levels in each row of counts, lowest first.</summary>
    const int DisplayLevelCount = 4;

    public OrderedDictionary<int, ConstECont>? contents;
    public float enterBattleTime = -1;
    public int protectedID = -1;
    public int selectMonsterMoreLevel;
    public float quickPickDelayTime = -1;
    public int playerNameUpdatePosDelayFrame = -1;
    public float GuideDelayShowReturnGuideTime = 4;
    public int DisplayPlayerDefaultOption = 1;
    public int DisplayOthersFollowerDefaultOption;
    public int DefaultHighFrameRate = 60;
    public int DefaultLowFrameRate = 40;
    public int DefaultHighFrameRateLowFPS = 54;
    public int DefaultLowFrameRateLowFPS = 34;
    public int DefaultFrameRateMode;
    public int[]?[] ActorShowCount = new int[4][];

    // Parsed on first use.
    public int bossDis;
    /// <summary>
    /// -1 means not read yet. If constant 88702 is missing, the value stays -1 and the next access
    /// tries again.
    /// </summary>
    public int ShowGuildSystemName = -1;

    /// <summary>The arena camera's position and its rotation in degrees.</summary>
    public (Vector3 Position, Vector3 Rotation) Arena
    {
        get
        {
            var parts = ConstText.List(ArenaRow);
            // Six numbers are needed, position first. A shorter list is ignored as a whole in
            // favour of the built-in camera; entries after the sixth are unused.
            if (parts.Length < 6) return (new Vector3(271.1f, 274.2f, 232.1f), new Vector3(32.946f, -50.076f, 0));
            // An invalid entry becomes 0 instead of being dropped, which keeps the others in
            // place: "1,2,x,4,5,6" gives position (1, 2, 0) and rotation (4, 5, 6).
            var numbers = parts.Select(part => ConstText.ToFloat(ArenaRow, part) ?? 0).ToArray();
            return (new Vector3(numbers.AsSpan(0, 3)), new Vector3(numbers.AsSpan(3, 3)));
        }
    }

    /// <summary>Parses the loaded table. A missing constant gets its fallback if it has one, or else keeps its value.</summary>
    public void Read()
    {
        // Without the constant, the limit becomes the largest float and replaces the initial -1.
        enterBattleTime = ConstText.Float(7012) ?? float.MaxValue;
        Set(ref protectedID, 25001);
        Set(ref Config.RushDisParm, 50300);
        Set(ref Config.RushStartDis, 50301);
        selectMonsterMoreLevel = ConstText.Int(7017) ?? int.MaxValue;
        quickPickDelayTime = ConstText.Float(50906) ?? 1;
        playerNameUpdatePosDelayFrame = ConstText.Int(80401) ?? 10;
        GuideDelayShowReturnGuideTime = ConstText.Float(70905) ?? 4;
        DisplayPlayerDefaultOption = ConstText.Int(83701) ?? 1;
        Set(ref DisplayOthersFollowerDefaultOption, 83707);
        Set(ref DefaultHighFrameRate, 83702);
        Set(ref DefaultLowFrameRate, 83703);
        Set(ref DefaultHighFrameRateLowFPS, 83704);
        Set(ref DefaultLowFrameRateLowFPS, 83705);
        Set(ref DefaultFrameRateMode, 83706);
        Set(ref Config.LoadingTimeoutTime, 90020);
        ReadShowCounts();
        // ActorManager keeps its own limit when this constant is missing or invalid.
        if (ConstText.Int(92902) is { } models) ActorManager.Instance.UpdateActorModelMaxShowCount(models);
        Config.maxGCTime = ConstText.Int(90021) ?? Config.maxGCTime;
        Set(ref Config.minGCMemory, 90025);
        Set(ref Config.maxUseGCMemory, 90023);
    }

    /// <summary>
    /// Missing, empty or invalid text leaves the target as it was. Passing by reference lets the
    /// same helper update fields here and in Config.
    /// </summary>
    static void Set(ref int value, int row) => value = ConstText.Int(row) ?? value;

    static void Set(ref float value, int row) => value = ConstText.Float(row) ?? value;

    void ReadShowCounts()
    {
        for (var kind = 0; kind < ActorShowCount.Length; kind++)
        {
            // Kinds 0 to 3 read constants 92021 to 92024.
            var row = 92021 + kind;
            // A missing or empty constant leaves this kind's earlier entry, which is null at
            // first.
            if (ConstTable.GetContentByID(row) is not { Length: > 0 } text) continue;
            var (parts, counts) = (text.Split(','), new int[DisplayLevelCount]);
            // Short lists are padded with 0 and entries past the fourth are ignored: "20,15" gives
            // 20, 15, 0, 0.
            for (var i = 0; i < Math.Min(parts.Length, DisplayLevelCount); i++) counts[i] = ConstText.ToInt(row, parts[i]) ?? 0;
            ActorShowCount[kind] = counts;
        }
        // Called even when no constant was found, so the receiver has to accept null rows.
        ActorManager.Instance.UpdateActorMaxShowCount(ActorShowCount);
    }
}
