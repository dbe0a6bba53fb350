using CusProtobuf;

namespace Vorn.Core;

/// <summary>Monsters, plus the model info (size and speed) of all actors.</summary>
public static class MonsterTable
{
    public const string monsterInfoPath = "monsterecontcs", modelInfoPath = "modelinfoecont";

    /// <summary>Null until the table is loaded.</summary>
    public static OrderedDictionary<uint, ModelInfoECont>? ModelDict => Data.ModelDict;

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (monsterInfoPath, MonsterInfoLoaded));

    public static MonsterEContCS? GetMonsEContByID(int id) => Data.monsterDict.Find((uint)id);

    public static ModelInfoECont? GetModelInfoByMonsterID(int id) =>
        GetMonsEContByID(id) is { } monster ? GetModelInfoByID(monster.model) : null;

    public static ModelInfoECont? GetModelInfoByID(uint id) => Data.ModelDict.Find(id);

    /// <summary>
    /// The format of a boss's name plate: a type (1 shows the camp, 2 the anger), followed by the text ids for that type.
    /// Null for a plain name.
    /// </summary>
    public static int[]? GetSpecailNameArray(int id) => // sic
        GetMonsEContByID(id) is { constName.Length: > 0 } monster ? [.. CellText.BareIntegers(monster.constName)] : null;

    static void MonsterInfoLoaded(string name, object? bytes) => Data.Store<MonsterEContCS_Assemble>(name, bytes, static table =>
    {
        Data.monsterDict = table.monsterEContCSList.LastById(static row => row.id);
        Data.Request(modelInfoPath, ModelInfoLoaded);
    });

    static void ModelInfoLoaded(string name, object? bytes) => Data.Store<ModelInfoECont_Assemble>(name, bytes,
        static table => Data.ModelDict = table.modelInfoEContList.FirstById(static row => row.id));

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, MonsterEContCS>? monsterDict;
        public OrderedDictionary<uint, ModelInfoECont>? ModelDict;
    }
}
