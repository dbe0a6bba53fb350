/*
 * Requests three tables together and keeps each in the shared Rows: skill effects, skill summaries
 * and auto-battle settings. Each handler fills its own dictionaries without reading those of the
 * others. The summary handler also derives an index of rush skills by entity, and the auto-battle
 * handler ends by starting an analysis in SkillsOnPlayerManager.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Skills, their effects, and the skills that auto-battle uses.</summary>
public static class SkillTable
{
    public const string skillInfoPath = "skilleffectecontcs", skillsumPath = "skillsumecontcs", autoFightPath = "autofightecont";

    /// <summary>The skill type of a dash towards the target.</summary>
    const int Rush = 2;

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(
        finish, (skillInfoPath, SkillInfoLoaded), (skillsumPath, SkillSumLoaded), (autoFightPath, AutoFightLoaded));

    public static SkillEffectEContAfterOp? GetSkillRangeByID(int id) => Data.skillRangeEffectAfterOPDict.Find((uint)id);

    /// <summary>
    /// Tests the effect table only; an id that exists just in the summary table gives false.
    /// </summary>
    public static bool ContainID(int id) => GetSkillRangeByID(id) != null;

    public static SkillSumEContCS? GetSkillSumByID(int id) => Data.skillSumDict.Find((uint)id);

    /// <returns>0 when the entity has no such skill.</returns>
    public static int GetRushGroupIDByEntityID(uint entityID) => (int)(Data.rushSkillDic.Find(entityID)?.id ?? 0);

    public static AutoFightECont? GetPlayerAutoFightByJob(int job) => Data.autoFightDict.Find((uint)job);

    /// <summary>Keyed by job; null if the table is empty or not loaded.</summary>
    public static OrderedDictionary<uint, AutoFightECont>? GetAllAutoFightByJob() =>
        Data.autoFightDict is { Count: > 0 } jobs ? jobs : null;

    static void SkillInfoLoaded(string name, object? bytes) =>
        Data.Store<SkillEffectEContCS_Assemble>(name, bytes, static table =>
        {
            var effects = new OrderedDictionary<uint, SkillEffectEContAfterOp>(table.skillEffectEContCSList.Count);
            foreach (var row in table.skillEffectEContCSList)
            {
                // The first row with an id wins; later ones are logged and dropped.
                if (!effects.TryAdd(row.id, new SkillEffectEContAfterOp(row))) CustomDebug.LogError($"skill id重复:{row.id}");
            }
            // Assigned only after the loop, so the property never exposes a half-filled
            // dictionary.
            Data.skillRangeEffectAfterOPDict = effects;
        });

    static void SkillSumLoaded(string name, object? bytes) => Data.Store<SkillSumEContCS_Assemble>(name, bytes, static table =>
    {
        var rows = table.skillSumEContCSList;
        Data.skillSumDict = rows.LastById(static row => row.id);
        // Only rows of type 2 enter this index, one per entity. A row with id 500, type 2 and
        // entityID 30 makes GetRushGroupIDByEntityID(30) return 500.
        Data.rushSkillDic = rows.FindAll(static row => row.type == Rush).FirstById(static row => row.entityID);
    });

    static void AutoFightLoaded(string name, object? bytes) => Data.Store<AutoFightECont_Assemble>(name, bytes, static table =>
    {
        Data.autoFightDict = table.autoFightEContList.ById(static row => row.id);
        // Must follow the assignment, so that GetAllAutoFightByJob already returns the new rows
        // while the analysis runs.
        SkillsOnPlayerManager.Instance.AnalyseAllAICanUseSkills();
    });

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, SkillEffectEContAfterOp>? skillRangeEffectAfterOPDict;
        public OrderedDictionary<uint, SkillSumEContCS>? skillSumDict;

        /// <summary>Keyed by entity id.</summary>
        public OrderedDictionary<uint, SkillSumEContCS>? rushSkillDic;

        /// <summary>Keyed by job.</summary>
        public OrderedDictionary<uint, AutoFightECont>? autoFightDict;
    }
}
