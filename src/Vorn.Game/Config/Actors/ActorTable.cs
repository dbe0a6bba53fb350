using CusProtobuf;

namespace Vorn.Core;

/// <summary>The careers: how players look and move, and what they hold if their outfit says nothing.</summary>
public static class ActorTable
{
    /// <summary>Only entities below this one can have skills beside those of their groups.</summary>
    const int EntitiesWithExtraSkills = 8;

    static readonly HeldTable experience = new(8);

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("charactorbaseinfoecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) =>
        Own.Take<CharactorBaseInfoECont_Assemble>(name, oj, static table =>
        {
            Own.charactorBaseInfoList = table.charactorBaseInfoEContList;
            Own.charactorBaseInfoDict = table.charactorBaseInfoEContList.LastById(static row => (int)row.id);
        }, "charactorbaseinfoecont为空");

    /// <summary>Skills that the automatic battle may use beside those of the entity's groups.</summary>
    public static List<int>? GetExtIdByEntityID(uint entityID)
    {
        if (entityID >= EntitiesWithExtraSkills) return null;
        var row = Own.charactorBaseInfoList?.FindLast(row => row.entityID == entityID && row.extraSkill.Length > 0);
        return row != null ? CellText.Integers(row.extraSkill) : null;
    }

    /// <summary>What fills a level.</summary>
    public static ulong GetMaxExpByLevel(int level) => experience.ULong(level, "expmax");

    /// <param name="fieldName">"entityID", "model", or "autospeed" for the speed of a dash in hundredths.</param>
    /// <param name="sex">1 or 2; the first two fields have a third value for all others.</param>
    public static uint GetBaseInfoUIntByID(int id, string fieldName, int sex)
    {
        if (Own.charactorBaseInfoDict.Find(id) is not { } row) return 0;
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
        "mainhand" => Own.charactorBaseInfoDict.Find(id)?.mainhand ?? "",
        "offhand" => Own.charactorBaseInfoDict.Find(id)?.offhand ?? "",
        _ => "",
    };

    public static ModelInfoECont? GetModelInfoByTypeID(int id, int sex) =>
        Own.charactorBaseInfoDict.Find(id) is { } row ? MonsterTable.GetModelInfoByID(sex == 2 ? row.model2 : row.model1) : null;

    sealed class Rows : TableRows
    {
        public List<CharactorBaseInfoECont>? charactorBaseInfoList;
        public OrderedDictionary<int, CharactorBaseInfoECont>? charactorBaseInfoDict;
    }
}
