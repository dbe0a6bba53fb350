using System.Globalization;

namespace Vorn.Core;

/// <summary>Scores for taking part in monster kills in cross-server territories. Stored in Lua.</summary>
public static class CrossTerritoryTable
{
    const uint TableId = 35;

    static Scores ParticipateScoreDic => Shared.Of<Scores>();

    /// <returns>0 if Lua returns no row; that result is not cached.</returns>
    public static uint GetParticipateScore(int monsterId, int territoryId)
    {
        if (ParticipateScoreDic.TryGetValue((monsterId, territoryId), out var cached)) return cached;
        string[] values = [monsterId.ToString(CultureInfo.InvariantCulture), territoryId.ToString(CultureInfo.InvariantCulture)];
        if (Shared.Of<ScriptTables>().RowWhere(TableId, [], values) is not [var score, ..]) return 0;
        return ParticipateScoreDic[(monsterId, territoryId)] = score.uintValue;
    }

    sealed class Scores : Dictionary<(int Monster, int Territory), uint>;
}
