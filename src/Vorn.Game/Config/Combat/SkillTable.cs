using CusProtobuf;

namespace Vorn.Core;

/// <summary>Skills, what they do to whom, and which of them the automatic battle takes.</summary>
public static class SkillTable
{
    public const string skillInfoPath = "skilleffectecontcs", skillsumPath = "skillsumecontcs", autoFightPath = "autofightecont";

    /// <summary>The type of a skill with which an entity dashes at its target.</summary>
    const int Rush = 2;

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(
        finish, (skillInfoPath, SkillInfoLoaded), (skillsumPath, SkillSumLoaded), (autoFightPath, AutoFightLoaded));

    public static SkillEffectEContAfterOp? GetSkillRangeByID(int id) => Own.skillRangeEffectAfterOPDict.Find((uint)id);

    public static bool ContainID(int id) => GetSkillRangeByID(id) != null;

    public static SkillSumEContCS? GetSkillSumByID(int id) => Own.skillSumDict.Find((uint)id);

    /// <returns>0 when the entity has no such skill.</returns>
    public static int GetRushGroupIDByEntityID(uint entityID) => (int)(Own.rushSkillDic.Find(entityID)?.id ?? 0);

    public static AutoFightECont? GetPlayerAutoFightByJob(int job) => Own.autoFightDict.Find((uint)job);

    /// <summary>By job; null when there are none.</summary>
    public static OrderedDictionary<uint, AutoFightECont>? GetAllAutoFightByJob() =>
        Own.autoFightDict is { Count: > 0 } jobs ? jobs : null;

    static void SkillInfoLoaded(string name, object? bytes) => Own.Take<SkillEffectEContCS_Assemble>(name, bytes, static table =>
    {
        var effects = new OrderedDictionary<uint, SkillEffectEContAfterOp>(table.skillEffectEContCSList.Count);
        foreach (var row in table.skillEffectEContCSList)
        {
            if (!effects.TryAdd(row.id, new SkillEffectEContAfterOp(row))) CustomDebug.LogError($"skill id重复:{row.id}");
        }
        Own.skillRangeEffectAfterOPDict = effects;
    });

    static void SkillSumLoaded(string name, object? bytes) => Own.Take<SkillSumEContCS_Assemble>(name, bytes, static table =>
    {
        var rows = table.skillSumEContCSList;
        Own.skillSumDict = rows.LastById(static row => row.id);
        Own.rushSkillDic = rows.FindAll(static row => row.type == Rush).FirstById(static row => row.entityID);
    });

    static void AutoFightLoaded(string name, object? bytes) => Own.Take<AutoFightECont_Assemble>(name, bytes, static table =>
    {
        Own.autoFightDict = table.autoFightEContList.ById(static row => row.id);
        SkillsOnPlayerManager.Instance.AnalyseAllAICanUseSkills();
    });

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, SkillEffectEContAfterOp>? skillRangeEffectAfterOPDict;
        public OrderedDictionary<uint, SkillSumEContCS>? skillSumDict;

        /// <summary>By entity.</summary>
        public OrderedDictionary<uint, SkillSumEContCS>? rushSkillDic;

        /// <summary>By job.</summary>
        public OrderedDictionary<uint, AutoFightECont>? autoFightDict;
    }
}
