using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Plays skill commands, whether they come from the local player, the server or an AI. A button press starts nothing here: it is
/// reported to the player's AI, and the cast comes back as a command.
/// </summary>
public sealed class SkillHandler : BaseStateHandler
{
    SkillIndexMotionCommand skillMotionCommand;

    public SkillHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.SkillState;

    /// <summary>A command for the motion that is playing restarts the dash and the warning, but not the motion.</summary>
    public void AdjustData(SkillIndexMotionCommand data)
    {
        skillMotionCommand = data;
        BeginAction(data.targetID, data.timeStamp);
        PlayMotion(data.groupIndex, data.skillIndex, data.startPos, data.dir);
    }

    public override void OnProcess(float deltaTime)
    {
        AdvanceAtAttackSpeed(deltaTime);
        if (currentGroup == null) return;
        var hasDashEnded = MoveActor(skillMotionCommand.speed);
        RotateActor();
        if (AdvanceGroup(dt) || hasDashEnded) FinishState();
    }

    /// <summary>Dashes, or holds the actor at the start position. Returns true if a dash has reached its end.</summary>
    /// <param name="speed">Ignored; the command's speed applies.</param>
    public override bool MoveActor(float speed)
    {
        var (start, dash) = (skillMotionCommand.startPos, skillMotionCommand.dir);
        if (skillMotionCommand.speed == 0)
        {
            PlaceActor(start);
            return false;
        }
        var travelled = skillMotionCommand.speed * passTime;
        var position = start + (dash.Normalized() * Math.Min(travelled, dash.Length()));
        PlaceActor(actor.NavAgent?.GetPosOnNav(position, useClamp: true) ?? position);
        return travelled >= dash.Length();
    }

    public override bool RotateActor()
    {
        if (actor?.Trans == null) return false;
        actor.ToFaceDir = skillMotionCommand.dir;
        return TurnModel(skillMotionCommand.dir);
    }

    /// <param name="i">The index of the pressed skill's group.</param>
    public override void HandlePressDown(int i)
    {
        if (GetGroupByIndex(i) is not { } group) CustomDebug.Log("baseGroupArray.Length < i + 1)");
        else if (group == currentGroup) group.HandlePressDown(i);
        else if (CanChangeToState(currentStateType, group)) actor.AICastSkill(i, 0);
    }
}
