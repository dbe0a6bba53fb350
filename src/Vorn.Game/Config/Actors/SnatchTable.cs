using CusProtobuf;

namespace Vorn.Core;

/// <summary>Boss spawns, as shown by the boss health bar.</summary>
public static class SnatchTable
{
    public const string baseInfoPath = "bossspawnecontcs";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (baseInfoPath, BaseInfoLoaded));

    public static BossSpawnEContCS? GetBossConfig(int bossId) => Data.baseInfoDic.Find((uint)bossId);

    /// <returns>The first matching row: several bosses may use the same monster.</returns>
    public static BossSpawnEContCS? GetBossConfigByMosterId(int monsterId) => // sic
        Data.baseInfoDic?.Values.FirstOrDefault(row => row.monsterTypeID == monsterId);

    static void BaseInfoLoaded(string name, object? bytes) => Data.Store<BossSpawnEContCS_Assemble>(name, bytes,
        static table => Data.baseInfoDic = table.bossSpawnEContCSList.FirstById(static row => row.id));

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, BossSpawnEContCS>? baseInfoDic;
    }
}
