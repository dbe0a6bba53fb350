using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Presses the chosen skill's group until the skill handler accepts it, and turns the handler's report into the cast.
/// </summary>
public sealed class PlayerAISkillState() : PlayerAIState(EAIState.Attack)
{
    internal const int NoTargetText = 7023;

    const int InSafeAreaText = 7033, ProtectedAtNightText = 7046;

    /// <summary>The target for which the skill was chosen.</summary>
    uint lastTargetID;

    bool CanCast =>
        aiSharedData.useSkillCallback != null && CanChangeToSkillState() && player.ActStateControl?.GetSkillHandler() != null;

    /// <returns>Whether a button press that led here counts as accepted.</returns>
    public override bool StartState()
    {
        // Otherwise the target of an earlier fight would count as a change of target, and drop the skill chosen below.
        lastTargetID = aiSharedData.targetID;
        if (BattleTargetManager.Instance.GetTarget() is { } target) return MayAttack(target);
        var skill = FindNextSkillToUse();
        if (skill != null) CustomDebug.Log($"找到技能:{skill.id}");
        else WarningTextManager.Instance.Show(NoTargetText);
        return skill != null;
    }

    public override void Disable() => Reset();

    public override void Reset() => aiSharedData.toUseSkill = null;

    public override int JudgeCondition()
    {
        if (JudgeGoals() is { } goalState) return goalState;
        UpdateTarget();
        if (aiSharedData.targetID != lastTargetID)
        {
            Reset();
            lastTargetID = aiSharedData.targetID;
        }
        // A chosen skill is judged again too: its target may leave its reach while the last motion plays out.
        return JudgeSkill();
    }

    public override void DoInState()
    {
        if (FindNextSkillToUse() is { } skill) UseSkillImmediately(skill);
        else CustomDebug.Log("无可用技能");
    }

    public void UseSkillImmediately(SkillSumEContCS skill)
    {
        var id = (int)skill.id;
        if (!CanCast || aiSharedData.skillCost?.IsCDEnougth(id) != true || TryPress(id)) return;
        UseSkillWithoutAni(id);
        CustomDebug.Log("UseSkillWithoutAni");
    }

    public void UseSkillWithoutAni(int skillID)
    {
        if (aiSharedData.allSkillIDsOnActor?.Contains(skillID) == true) Cast(skillID, PlayerSkillCaster.NoGroup, skillID);
    }

    /// <summary>Called for every motion of the player's skills that is to start, whichever state is current.</summary>
    public void UseSkill(int groupIndex, int skillIndex)
    {
        if (aiSharedData.allSkillIDsOnActor is not { } ids || (uint)groupIndex >= ids.Count) return;
        if (aiSharedData.toUseSkill == null && SkillTable.GetSkillSumByID(ids[groupIndex]) == null) return;
        Cast(ids[groupIndex], groupIndex, skillIndex);
    }

    /// <summary>Returns whether the skill's group was pressed. If the handler accepts, it calls <see cref="UseSkill"/>.</summary>
    internal bool TryPress(int id)
    {
        if (!CanCast || player.ActStateControl?.GetSkillHandler()?.GetGroupByID(id) is not { } group) return false;
        player.ActStateControl.OnPlayerPressButtonDown(group.GroupIndex);
        return true;
    }

    bool MayAttack(Actor target)
    {
        if (!DupDataManager.Instance.CheckIfIsInRange(player))
        {
            if (target.IsUnderProtectAtNight()) WarningTextManager.Instance.Show(ProtectedAtNightText);
            return true;
        }
        if (!target.IsOnlinePlayer()) return true;
        WarningTextManager.Instance.Show(InSafeAreaText);
        return false;
    }

    void Cast(int id, int groupIndex, int skillIndex)
    {
        aiSharedData.useSkillCallback?.Invoke(groupIndex, skillIndex);
        aiSharedData.skillCost?.CostSkill(id);
        // The next blow of a combo must not swallow a skill whose button was pressed meanwhile.
        if (aiSharedData.toUseSkill?.id == id) SkillCasted();
    }
}
