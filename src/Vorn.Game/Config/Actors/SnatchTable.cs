using CusProtobuf;

namespace Vorn.Core;

/// <summary>The bosses that players hunt, as the bar with their health shows them.</summary>
public static class SnatchTable
{
    public const string baseInfoPath = "bossspawnecontcs";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (baseInfoPath, BaseInfoLoaded));

    public static BossSpawnEContCS? GetBossConfig(int bossId) => Own.baseInfoDic.Find((uint)bossId);

    /// <returns>The first in the file, since a monster may be several bosses.</returns>
    public static BossSpawnEContCS? GetBossConfigByMosterId(int mosterId) => // sic
        Own.baseInfoDic?.Values.FirstOrDefault(row => row.monsterTypeID == mosterId);

    static void BaseInfoLoaded(string name, object? bytes) => Own.Take<BossSpawnEContCS_Assemble>(name, bytes,
        static table => Own.baseInfoDic = table.bossSpawnEContCSList.FirstById(static row => row.id));

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, BossSpawnEContCS>? baseInfoDic;
    }
}
