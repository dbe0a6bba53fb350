using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Plays the run animations and walks the actor along the waypoints of its path agent.</summary>
public sealed class MoveHandler : BaseStateHandler
{
    const int RunGroup = 0, RideGroup = 1, RushGroup = 2, WingGroup = 3;

    /// <summary>How far the tip of the unit forward vector moves per second.</summary>
    const float rotateSpeed = 30;

    /// <summary>The cosine below which two directions count as opposite.</summary>
    const float Opposite = -0.99f;

    Progress reachTarget;
    bool isRush;
    float rushSpeed;
    BaseDelegate? onArrival;

    public MoveHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.MoveState;

    enum Progress
    {
        /// <summary>Only another command ends the state.</summary>
        NoTarget,
        Moving,
        Arrived,
    }

    /// <summary>Redirects the walk; the state doesn't restart.</summary>
    public void AdjustData(MoveMotionCommand data)
    {
        isRush = false;
        onArrival = data.callback;
        reachTarget = data.basePos.Near(Vector3.Zero) ? Progress.NoTarget : Progress.Moving;
        SetOff(data.basePos, data.deltaPos);
    }

    public void AdjustData(RushMotionCommand data)
    {
        isRush = true;
        onArrival = data.callback;
        reachTarget = Progress.Moving;
        rushSpeed = data.SpeedFor(actor);
        SetOff(data.basePos, data.deltaPos);
    }

    public override void StartState(int index)
    {
        reachTarget = Progress.Moving;
        base.StartState(index);
    }

    public override bool CanChangeToState(ECharactorStateECont theState, BaseGroup? toChangeGroup) =>
        (toChangeGroup != null && toChangeGroup == currentGroup) || base.CanChangeToState(theState, toChangeGroup);

    public override void OnProcess(float deltaTime)
    {
        // The scale keeps the feet in step with the speed; it doesn't change the distance.
        dt = deltaTime * actor.ActData.MoveSpeedScale;
        passTime += dt;
        if (currentGroup == null) return;
        var playState = CheckPlayState();
        if (UpdateRideStateChange(playState, seated: playState == RideGroup)) return;
        AdvanceGroup(dt);
        if (playState == RideGroup) UpdateActorOnRideInnerGO();
        if (reachTarget == Progress.Arrived)
        {
            Arrive();
            return;
        }
        if (MoveActor(isRush ? rushSpeed : actor.Speed) && reachTarget == Progress.Moving) reachTarget = Progress.Arrived;
        RotateActor();
    }

    /// <summary>Turns the model toward its movement target over a few frames.</summary>
    public override bool RotateActor()
    {
        if (actor?.Trans is not { } model) return false;
        var target = UpdateFacing();
        if (target.Near(Vector3.Zero)) return true;
        var (forward, step) = (model.Forward, rotateSpeed * Clock.Delta);
        // A step straight backward would only shorten the vector and never turn it, so an about-turn starts sideways.
        if (step <= 1 && Vector3.Dot(forward, target) < Opposite)
        {
            target = Vector3.Dot(model.Right, target) < 0 ? -model.Right : model.Right;
        }
        forward = MoveTowards(forward, target, step).Horizontal();
        if (!forward.Near(Vector3.Zero)) model.Forward = forward;
        return true;
    }

    /// <summary>Returns the index of the group to play.</summary>
    public int CheckPlayState() => IsSeated ? RideGroup : HasWings ? WingGroup : isRush ? RushGroup : RunGroup;

    void SetOff(Vector3 basePos, Vector3 deltaPos)
    {
        if (!basePos.Near(Vector3.Zero))
        {
            actor.TodoPos = actor.NavAgent?.NextPos ?? Vector3.Zero;
            actor.ToFaceDir = deltaPos;
        }
        // No group is current if the last move arrived just before this one. The next step switches to the right group.
        if (currentGroup == null) SetCurrentGroup(RunGroup);
    }

    void Arrive()
    {
        var callback = onArrival;
        onArrival = null;
        FinishState();
        callback?.Invoke();
    }
}
