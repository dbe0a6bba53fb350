using CusProtobuf;

namespace Vorn.Core;

/// <summary>Player careers: their models, movement and default weapons.</summary>
public static class ActorTable
{
    /// <summary>Only entity ids below this value can have skills outside their skill groups.</summary>
    const int EntitiesWithExtraSkills = 8;

    static readonly LuaConfigTable experience = new(8);

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("charactorbaseinfoecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) =>
        Data.Store<CharactorBaseInfoECont_Assemble>(name, oj, static table =>
        {
            Data.characterBaseInfoList = table.charactorBaseInfoEContList;
            Data.characterBaseInfoDict = table.charactorBaseInfoEContList.LastById(static row => (int)row.id);
        }, "charactorbaseinfoecont为空");

    /// <summary>Skills that auto-battle may use in addition to the entity's skill groups.</summary>
    public static List<int>? GetExtIdByEntityID(uint entityID)
    {
        if (entityID >= EntitiesWithExtraSkills) return null;
        var row = Data.characterBaseInfoList?.FindLast(row => row.entityID == entityID && row.extraSkill.Length > 0);
        return row != null ? CellText.Integers(row.extraSkill) : null;
    }

    /// <summary>The experience needed to complete a level.</summary>
    public static ulong GetMaxExpByLevel(int level) => experience.ULong(level, "expmax");

    /// <param name="fieldName">"entityID", "model", or "autospeed" (dash speed in hundredths).</param>
    /// <param name="sex">1 or 2; for any other value "entityID" and "model" use their default column.</param>
    public static uint GetBaseInfoUIntByID(int id, string fieldName, int sex)
    {
        if (Data.characterBaseInfoDict.Find(id) is not { } row) return 0;
        return (fieldName, sex) switch
        {
            ("entityID", 1) => row.entityID1,
            ("entityID", 2) => row.entityID2,
            ("entityID", _) => row.entityID,
            ("model", 1) => row.model1,
            ("model", 2) => row.model2,
            ("model", _) => row.model,
            ("autospeed", _) => row.autospeed,
            _ => 0,
        };
    }

    /// <param name="fieldName">"mainhand" or "offhand".</param>
    public static string GetBaseInfoStringByID(int id, string fieldName) => fieldName switch
    {
        "mainhand" => Data.characterBaseInfoDict.Find(id)?.mainhand ?? "",
        "offhand" => Data.characterBaseInfoDict.Find(id)?.offhand ?? "",
        _ => "",
    };

    public static ModelInfoECont? GetModelInfoByTypeID(int id, int sex) =>
        Data.characterBaseInfoDict.Find(id) is { } row ? MonsterTable.GetModelInfoByID(sex == 2 ? row.model2 : row.model1) : null;

    internal static CharactorBaseInfoECont? FindCareer(int id) => Data.characterBaseInfoDict.Find(id);

    sealed class Rows : TableRows
    {
        public List<CharactorBaseInfoECont>? characterBaseInfoList;
        public OrderedDictionary<int, CharactorBaseInfoECont>? characterBaseInfoDict;
    }
}
