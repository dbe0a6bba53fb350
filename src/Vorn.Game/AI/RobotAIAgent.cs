using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// Fights a robot duel for one player actor, the local player included. The fighter stays where it is and casts its career's
/// skills in a fixed cycle, as fast as its state control accepts them. Nothing is sent to the server.
/// </summary>
public sealed class RobotAIAgent : AIAgent
{
    readonly Actor player;
    readonly ActorStateControl? actorStateControl;

    /// <summary>Skill effect ids, in casting order.</summary>
    List<int> skills = [];

    int skillIndex;

    /// <summary>The next skill's indices. Cached because the skill is tried in every frame, and the search allocates.</summary>
    (int Group, int Motion)? nextMotion;

    Actor? target;
    bool isRunning = true;

    public RobotAIAgent(Actor actor)
    {
        player = actor;
        actorStateControl = actor.ActStateControl;
        InitSkills();
    }

    public bool IsAIActive => true;

    public void InitSkills() => skills = RobotTable.GetSkillsByCareer(player.TypeID) ?? [];

    public override void OnProcess()
    {
        if (isRunning && !player.IsDead) TryUseSkill();
    }

    /// <summary>Ends the casting for good.</summary>
    public void Stop() => isRunning = false;

    public override void OnDestroy() => target = null;

    public void TryUseSkill()
    {
        if (GetTarget() != null && CanChangeToSkillState()) SendSkillCommand();
    }

    /// <summary>
    /// The local player aims at the first other player, and every other fighter at the local player, whatever their camps. The
    /// target only sets the direction: a skill strikes the other camp alone.
    /// </summary>
    public Actor? GetTarget()
    {
        if (target != null && target.Trans != null) return target;
        return target = player.IsUnderPlayControl ? FindOtherPlayer() : ActorManager.Instance.Player;
    }

    public bool CanChangeToSkillState() => actorStateControl?.IsInOrCanEnter(SkillState) ?? false;

    /// <summary>The cycle advances only when the skill is accepted, so a skill that the fighter lacks blocks it.</summary>
    public void SendSkillCommand()
    {
        if (target == null || actorStateControl == null || (nextMotion ??= FindMotion()) is not var (group, motion)) return;
        var command = new SkillIndexMotionCommand(App.Current.Clock.Time)
        {
            startPos = player.Pos,
            groupIndex = group,
            skillIndex = motion,
            targetID = target.GUID,
            dir = target.Pos - player.Pos,
        };
        if (actorStateControl.UseSkill(command))
        {
            skillIndex = (skillIndex + 1) % skills.Count;
            nextMotion = null;
        }
    }

    (int, int)? FindMotion() => skillIndex < skills.Count
        && actorStateControl?.GetSkillBgGroupBySkillEffectId(skills[skillIndex]) is { } group
        && group.GetBaseSkillBySkillEffectId(skills[skillIndex]) is { } motion
            ? (group.GroupIndex, motion.MotionIndex)
            : null;

    Actor? FindOtherPlayer()
    {
        foreach (var actor in ActorManager.Instance.GetActorsByType(EActorType.OnLinePlayer))
        {
            if (actor != player) return actor;
        }
        return null;
    }
}
