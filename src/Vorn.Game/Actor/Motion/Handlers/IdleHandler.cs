namespace Vorn.Core;

/// <summary>Stands, sits on a mount, hovers on wings or meditates.</summary>
public sealed class IdleHandler : BaseStateHandler
{
    const int StandGroup = 0, RideGroup = 1, WingGroup = 2, ThinkingGroup = 7;

    public IdleHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.IdleState;

    /// <summary>Places the actor; the command's facing is not applied.</summary>
    public void AdjustData(IdleMotionCommand data) => actor.Pos = data.idlePos;

    public override void OnProcess(float deltaTime)
    {
        dt = deltaTime;
        if (currentGroup == null) return;
        var playState = CheckPlayState();
        var seated = playState is RideGroup or ThinkingGroup;
        if (UpdateRideStateChange(playState, seated)) return;
        var finished = AdvanceGroup(deltaTime);
        if (seated) UpdateActorOnRideInnerGO();
        if (finished) FinishState();
    }

    /// <summary>Returns the index of the group to play.</summary>
    public int CheckPlayState() => actor.IsThinking ? ThinkingGroup : IsSeated ? RideGroup : HasWings ? WingGroup : StandGroup;
}
