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

    /// <summary>Where the command's dash ends.</summary>
    Vector3 landing;

    public SkillHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.SkillState;

    /// <summary>A command for the motion that is playing restarts the dash and the warning, but not the motion.</summary>
    public void AdjustData(SkillIndexMotionCommand data)
    {
        skillMotionCommand = data;
        if (data.speed != 0) landing = NavmeshManager.Instance.FindLanding(data.startPos, data.startPos + data.dir);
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
        var (start, length) = (skillMotionCommand.startPos, skillMotionCommand.dir.Length());
        if (skillMotionCommand.speed == 0)
        {
            PlaceActor(start);
            return false;
        }
        var travelled = skillMotionCommand.speed * passTime;
        var hasLanded = travelled >= length;
        var position = hasLanded ? landing : Vector3.Lerp(start, landing, travelled / length);
        PlaceActor(actor.NavAgent?.GetPosOnNav(position, useClamp: true) ?? position);
        return hasLanded;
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
