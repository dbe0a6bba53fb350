/*
 * Builds the texts from the actor, the current dungeon group and the rows of the spawn and monster
 * tables. It keeps no state, so BossBloodComp has to ask again when one of these changes. Name and
 * Anger share AngerOf for the amount and Labelled for the wording. For a spawn that shows points,
 * the option type decides whether the amount belongs to the name or to the anger text.
 */
using System.Globalization;
using CusProtobuf;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The name, anger and level texts of the boss bar, which depend on the kind of dungeon and of boss spawn.</summary>
static class BossCaptions
{
    const int AngerInNameDupGroup = 1401, CrossTerritoryDupGroup = 8010;
    const int AngerText = 310034, FatigueText = 5000468, PointsText = 6106010, ScoreText = 1001130, EvolutionText = 8531;
    const int AngerFactorConstant = 50967, EvolutionDupGroupsConstant = 81501;

    /// <summary>While this activity is open, some bosses give more anger.</summary>
    const int doubleActivityId = 66;

    // Option types and snatch types of the boss spawn table.
    const uint PointsInNameOption = 5, NeverDoubledOption = 9;
    const uint FatigueSnatchType = 3, EvolutionSnatchType = 4;

    const int BossBarName = 1;

    public static string? Name(Actor boss, int crossServerTerritoryId)
    {
        var data = boss.ActData;
        // With an empty expansion, the brackets are left out too.
        return LevelManager.Instance.DupGroup switch
        {
            AngerInNameDupGroup => Expansion(data) is { Length: > 0 } text ? $"{data.NickName}（{text}）" : data.NickName,
            CrossTerritoryDupGroup => data.NickName + CustomDebug.SafeFormat(
                TextTable.GetTextByID(ScoreText) ?? "",
                CrossTerritoryTable.GetParticipateScore(data.MonsterID, crossServerTerritoryId)),
            _ => OnLineMonsterData.CheckMonsterSpecialName(boss, data.NickName, BossBarName),
        };
    }

    public static string Anger(ActorData data)
    {
        var spawn = SnatchTable.GetBossConfigByMosterId(data.BossId);
        // Points that belong in the name are left out here; Expansion makes the opposite choice.
        if (data is not OnLineMonsterData || (ShowsPoints(spawn) && spawn?.optionType == PointsInNameOption)) return "";
        var isMultiplied = CanMultiplyAnger(spawn) && FuncManager.Instance.IsActivityOpen(doubleActivityId);
        // With a factor of 2, an anger of 30 becomes 60. Without the constant the product is 0,
        // for which Labelled returns an empty text.
        return Labelled(spawn, AngerOf(data, spawn) * (isMultiplied ? ConstText.Int(AngerFactorConstant) ?? 0 : 1));
    }

    /// <summary>Returns null for an actor that is not a monster.</summary>
    public static string? Level(ActorData data)
    {
        if (data is not OnLineMonsterData) return null;
        var levels = LevelManager.Instance;
        // The dungeon group is checked first and uses the current dungeon. Otherwise an evolution
        // spawn uses the dungeon in its mapId, and other monsters show their own level.
        if (ConstText.Ids(EvolutionDupGroupsConstant).Contains(levels.DupGroup)) return EvolutionLevel(levels.CurrentDupID);
        return SnatchTable.GetBossConfigByMosterId(data.TypeID) is { snatchType: EvolutionSnatchType } spawn
            ? EvolutionLevel((int)spawn.mapId)
            : data.Level.ToString(CultureInfo.InvariantCulture);
    }

    static string Expansion(ActorData data)
    {
        var spawn = SnatchTable.GetBossConfig(data.BossId);
        return data is not OnLineMonsterData || (ShowsPoints(spawn) && spawn?.optionType != PointsInNameOption)
            ? ""
            : Labelled(spawn, AngerOf(data, spawn));
    }

    static bool ShowsPoints(BossSpawnEContCS? spawn) => spawn?.snatchType is 9 or 15;

    static bool CanMultiplyAnger(BossSpawnEContCS? spawn) =>
        spawn is { snatchType: 2 or 14, optionType: not NeverDoubledOption };

    /// <summary>
    /// The monster's own value wins. If it is 0 or the monster has no row, the spawn's value is
    /// used: 0 and 15 give 15. Without a spawn the result is 0.
    /// </summary>
    static long AngerOf(ActorData data, BossSpawnEContCS? spawn) =>
        MonsterTable.GetMonsEContByID(data.TypeID) is { angry: not 0 } monster ? monster.angry : spawn?.angPoint ?? 0;

    /// <summary>
    /// Points take precedence over fatigue, and a missing spawn gets the anger label. An amount of
    /// 0 gives an empty text, so no label stands alone.
    /// </summary>
    static string Labelled(BossSpawnEContCS? spawn, long anger)
    {
        var label = ShowsPoints(spawn) ? PointsText : spawn?.snatchType == FatigueSnatchType ? FatigueText : AngerText;
        return anger == 0 ? "" : string.Create(CultureInfo.InvariantCulture, $"{TextTable.GetTextByID(label)}:{anger}");
    }

    static string EvolutionLevel(int dupId) => string.Create(
        CultureInfo.InvariantCulture,
        $"{DupTable.GetDupConfigByID(dupId)?.evolutionLevel}{TextTable.GetTextByID(EvolutionText)}");
}
