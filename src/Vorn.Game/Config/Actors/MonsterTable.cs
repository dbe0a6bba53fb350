using CusProtobuf;

namespace Vorn.Core;

/// <summary>Monsters, and how large and fast the models of all actors are.</summary>
public static class MonsterTable
{
    public const string monsterInfoPath = "monsterecontcs", modelInfoPath = "modelinfoecont";

    /// <summary>Null before it is loaded.</summary>
    public static OrderedDictionary<uint, ModelInfoECont>? ModelDict => Own.ModelDict;

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (monsterInfoPath, MonsterInfoLoaded));

    public static MonsterEContCS? GetMonsEContByID(int id) => Own.monsterDict.Find((uint)id);

    public static ModelInfoECont? GetModelInfoByMonsterID(int id) =>
        GetMonsEContByID(id) is { } monster ? GetModelInfoByID(monster.model) : null;

    public static ModelInfoECont? GetModelInfoByID(uint id) => Own.ModelDict.Find(id);

    /// <summary>
    /// How the name over a boss is put together: 1 with his camp, 2 with his anger, then the texts for that. Null for a plain
    /// name.
    /// </summary>
    public static int[]? GetSpecailNameArray(int id) => // sic
        GetMonsEContByID(id) is { constName.Length: > 0 } monster ? [.. CellText.BareIntegers(monster.constName)] : null;

    static void MonsterInfoLoaded(string name, object? bytes) => Own.Take<MonsterEContCS_Assemble>(name, bytes, static table =>
    {
        Own.monsterDict = table.monsterEContCSList.LastById(static row => row.id);
        Own.Request(modelInfoPath, ModelInfoLoaded);
    });

    static void ModelInfoLoaded(string name, object? bytes) => Own.Take<ModelInfoECont_Assemble>(name, bytes,
        static table => Own.ModelDict = table.modelInfoEContList.FirstById(static row => row.id));

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, MonsterEContCS>? monsterDict;
        public OrderedDictionary<uint, ModelInfoECont>? ModelDict;
    }
}
