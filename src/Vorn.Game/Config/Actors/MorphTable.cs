/*
 * Loads morph data in two chained steps and answers lookups from it. LoadData requests the morph
 * table; its handler stores the rows and then requests the skill table, whose handler fills the
 * skill list and the skill arrays by id. Both handlers and all getters share one Rows instance, so
 * morph rows become readable before skill rows do.
 */
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Temporary actor transformations (morphs) and the skills that the player has while morphed.</summary>
public static class MorphTable
{
    public const string morphInfoPath = "morphecont", morphSkillPath = "morphskillecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (morphInfoPath, BaseInfoLoaded));

    /// <summary>
    /// Hands out the stored list itself, so a caller that changes it changes the table. Null until
    /// the second load step has run.
    /// </summary>
    public static List<MorphSkillECont>? GetMorphSkillEContList() => Data.morphSkillList;

    public static MorphECont? GetMorphConfigByID(int id) => Data.morphInfoDict.Find((uint)id);

    /// <summary>The body tint; transparent black for an unknown morph.</summary>
    public static Color GetMorphColorByID(int id) =>
        GetMorphConfigByID(id) is { } row ? CellText.ColorFromBytes(row.valueR, row.valueG, row.valueB, row.valueA) : Color.Clear;

    /// <summary>One skill id per skill slot.</summary>
    public static int[]? GetMorphSkillByID(int id) => Data.transSkillsIDsDic.Find(id);

    /// <summary>The distinct entity ids used by morphs.</summary>
    public static List<uint>? GetMorphEntity() =>
        Data.morphList?.Select(static row => row.entityID).Where(static entity => entity != 0).Distinct().ToList();

    static void BaseInfoLoaded(string name, object? bytes) => Data.Store<MorphECont_Assemble>(name, bytes, static table =>
    {
        // The list keeps every row in table order for GetMorphEntity, while the dictionary below
        // holds one row per id.
        Data.morphList = table.morphEContList;
        Data.morphInfoDict = table.morphEContList.LastById(static row => row.id);
        Data.Request(morphSkillPath, MorphSkillLoaded);
    });

    static void MorphSkillLoaded(string name, object? bytes) => Data.Store<MorphSkillECont_Assemble>(name, bytes, static table =>
    {
        Data.morphSkillList = table.morphSkillEContList;
        Data.transSkillsIDsDic = new OrderedDictionary<int, int[]>(table.morphSkillEContList.Count);
        foreach (var row in table.morphSkillEContList)
        {
            // TryAdd keeps the first row when an id repeats. Entries that are not integers are
            // dropped, so an array can be shorter than the list in its cell.
            Data.transSkillsIDsDic.TryAdd((int)row.id, [.. CellText.Integers(row.skill)]);
        }
    });

    sealed class Rows : TableRows
    {
        public List<MorphECont>? morphList;
        public OrderedDictionary<uint, MorphECont>? morphInfoDict;
        public List<MorphSkillECont>? morphSkillList;
        public OrderedDictionary<int, int[]>? transSkillsIDsDic;
    }
}
