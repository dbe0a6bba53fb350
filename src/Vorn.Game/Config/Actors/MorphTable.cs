using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>What actors can be transformed into for a while, and the skills that the player has meanwhile.</summary>
public static class MorphTable
{
    public const string morphInfoPath = "morphecont", morphSkillPath = "morphskillecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (morphInfoPath, BaseInfoLoaded));

    public static List<MorphSkillECont>? GetMorphSkillEContList() => Own.morphSkillList;

    public static MorphECont? GetMorphConfigByID(int id) => Own.morphInfoDict.Find((uint)id);

    /// <summary>The tint of the body; transparent black without such a morph.</summary>
    public static Color GetMorphColorByID(int id) =>
        GetMorphConfigByID(id) is { } row ? CellText.Bytes(row.valueR, row.valueG, row.valueB, row.valueA) : Color.Clear;

    /// <summary>One for each skill slot.</summary>
    public static int[]? GetMorphSkillByID(int id) => Own.tranSkillsIDsDic.Find(id);

    /// <summary>All entities that somebody can turn into.</summary>
    public static List<uint>? GetMorphEntity() =>
        Own.morphList?.Select(static row => row.entityID).Where(static entity => entity != 0).Distinct().ToList();

    static void BaseInfoLoaded(string name, object? bytes) => Own.Take<MorphECont_Assemble>(name, bytes, static table =>
    {
        Own.morphList = table.morphEContList;
        Own.morphInfoDict = table.morphEContList.LastById(static row => row.id);
        Own.Request(morphSkillPath, MorphSkillLoaded);
    });

    static void MorphSkillLoaded(string name, object? bytes) => Own.Take<MorphSkillECont_Assemble>(name, bytes, static table =>
    {
        Own.morphSkillList = table.morphSkillEContList;
        Own.tranSkillsIDsDic = new OrderedDictionary<int, int[]>(table.morphSkillEContList.Count);
        foreach (var row in table.morphSkillEContList)
        {
            Own.tranSkillsIDsDic.TryAdd((int)row.id, [.. CellText.Integers(row.skill)]);
        }
    });

    sealed class Rows : TableRows
    {
        public List<MorphECont>? morphList;
        public OrderedDictionary<uint, MorphECont>? morphInfoDict;
        public List<MorphSkillECont>? morphSkillList;
        public OrderedDictionary<int, int[]>? tranSkillsIDsDic;
    }
}
