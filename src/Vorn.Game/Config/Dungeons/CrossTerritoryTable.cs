using System.Globalization;

namespace Vorn.Core;

/// <summary>What a part in killing a monster is worth in the territories between servers. The scripts keep it.</summary>
public static class CrossTerritoryTable
{
    const uint Number = 35;

    static Scores ParticipateScoreDic => Shared.Of<Scores>();

    /// <returns>0 when the scripts have no answer; they are asked again then.</returns>
    public static uint GetParticipateScore(int monsterId, int territoryId)
    {
        if (ParticipateScoreDic.TryGetValue((monsterId, territoryId), out var known)) return known;
        string[] values = [monsterId.ToString(CultureInfo.InvariantCulture), territoryId.ToString(CultureInfo.InvariantCulture)];
        if (Shared.Of<ScriptTables>().RowWhere(Number, [], values) is not [var score, ..]) return 0;
        return ParticipateScoreDic[(monsterId, territoryId)] = score.uintValue;
    }

    sealed class Scores : Dictionary<(int Monster, int Territory), uint>;
}
