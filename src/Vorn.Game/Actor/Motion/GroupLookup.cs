/*
 * Each lookup first takes a state's handler from the state machine, then searches that handler's
 * groups; a miss at either step gives null, which callers must handle.
 */
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>Finds a model's groups and motions by the ids that the server and the tables use, and logs what is missing.</summary>
sealed class GroupLookup(StateMachine states)
{
    /// <summary>
    /// An index out of range gives null without a log line.
    /// </summary>
    public BaseGroup? SkillByIndex(int index) => RequireHandler(SkillState)?.GetGroupByIndex(index);

    /// <summary>
    /// Without a handler, only that is logged, so one miss writes one line.
    /// </summary>
    public BaseGroup? SkillByID(int id) =>
        RequireHandler(SkillState) is { } skills ? LogIfMissing(skills.GetGroupByID(id), id) : null;

    public BaseGroup? SkillByEffectID(int id) =>
        RequireHandler(SkillState) is { } skills ? LogIfMissing(skills.GetGroupBySkillEffectId(id), id) : null;

    /// <summary>
    /// Turns ids into the positions that index commands take; a missing group or motion isn't
    /// logged here.
    /// </summary>
    public (int GroupIndex, int MotionIndex)? FindMotion(ECharactorStateECont state, int groupID, int motionID) =>
        RequireHandler(state)?.GetGroupByID(groupID) is { } group && group.GetBaseSkillByID(motionID) is { } motion
            ? (group.GroupIndex, motion.MotionIndex)
            : null;

    static BaseGroup? LogIfMissing(BaseGroup? group, int id)
    {
        if (group == null) CustomDebug.Log($"groupID:{id}找不到");
        return group;
    }

    BaseStateHandler? RequireHandler(ECharactorStateECont state)
    {
        if (states[state] == null) CustomDebug.Log("技能组未初始化");
        return states[state];
    }
}
