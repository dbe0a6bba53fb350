using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Throws the actor into the air above the knock's end position. The state's three groups play in turn: rising, airborne and
/// landing. A knock without speed stays airborne until another command ends it.
/// </summary>
public sealed class KnockHandler : BaseStateHandler
{
    const int RiseGroup = 0, AirborneGroup = 1, LandingGroup = 2;

    /// <summary>The landing starts this many metres above the ground.</summary>
    const float LandingHeight = 1;

    KnockIndexMotionCommand knockIndexMotionCommand;

    public KnockHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.KnockState;

    /// <summary>Starts with the rise, whichever group the command names.</summary>
    public void AdjustData(KnockIndexMotionCommand data)
    {
        knockIndexMotionCommand = data;
        BeginAction(data.targetID, data.timeStamp);
        PlayMotion(RiseGroup, 0, data.startPos, data.dir);
    }

    public override void OnProcess(float deltaTime)
    {
        AdvanceAtAttackSpeed(deltaTime);
        if (currentGroup == null) return;
        var hasPlayed = AdvanceGroup(dt);
        // The fall goes on during the landing; otherwise the actor would get up in mid-air.
        var isNearGround = MoveActor(knockIndexMotionCommand.speed);
        var phase = CurrentGroupIndex;
        if (phase == AirborneGroup ? !isNearGround : !hasPlayed) return;
        if (phase < LandingGroup && GetGroupByIndex(phase + 1) != null) SetCurrentGroup(phase + 1);
        else FinishState();
    }

    /// <summary>Puts an actor that is still in the air on the ground, for example when it dies there.</summary>
    public override void EndState()
    {
        var ground = knockIndexMotionCommand.endPos;
        if (currentGroup != null && actor.Pos.Horizontal().Near(ground.Horizontal())) PlaceActor(ground);
        base.EndState();
    }

    /// <summary>Returns true if the actor is low enough to start landing.</summary>
    /// <param name="speed">Ignored; the command's speed applies.</param>
    public override bool MoveActor(float speed)
    {
        if (knockIndexMotionCommand.speed == 0)
        {
            PlaceActor(knockIndexMotionCommand.startPos);
            return false;
        }
        var ground = knockIndexMotionCommand.endPos;
        var height = Math.Max(0, FormulaTable.FindKnockYFormula(knockIndexMotionCommand.speed, passTime));
        PlaceActor(ground with { Y = ground.Y + height });
        return height <= LandingHeight;
    }

    /// <summary>The knock itself never calls this: the actor keeps its facing.</summary>
    public override bool RotateActor()
    {
        actor.ToFaceDir = -knockIndexMotionCommand.dir;
        return TurnModel(knockIndexMotionCommand.dir);
    }
}
