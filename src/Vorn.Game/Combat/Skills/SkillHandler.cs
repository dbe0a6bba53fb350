namespace Vorn.Core;

/// <summary>Stand-in: plays a group from its first motion, without dashing, turning or combos.</summary>
public sealed class SkillHandler : BaseStateHandler
{
    public SkillHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.SkillState;

    public void AdjustData(SkillIndexMotionCommand data) { }

    public BaseGroup? GetGroupBySkillEffectId(int skillEffectId) => null;
}
