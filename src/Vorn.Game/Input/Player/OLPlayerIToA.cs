using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// The input model of a player who may act. It never moves the player itself: it queues motion commands. The path agent reports
/// moves to the server when they are played; stops and rushes are reported from here.
/// </summary>
public sealed class OLPlayerIToA : AbstractInput2Action
{
    /// <summary>Seconds after a skill button during which a held stick cannot cancel the skill.</summary>
    const float SkillGraceTime = 0.5f;

    readonly Clock clock = App.Current.Clock;
    readonly PlayerSkillCaster skills = new();

    /// <summary>Cached, because a held stick queues a move in every frame.</summary>
    readonly BaseDelegate onMoveFinish;

    float btnApplyTime;

    /// <summary>The frame in which the current touch queued a move or a skill; null if it has not.</summary>
    int? commandFrame;

    public OLPlayerIToA() : base(EPlayerInputModel.OnLineBattle) => onMoveFinish = OnMoveFinish;

    public override void StartState()
    {
        FindPlayer();
        if (aiAgent is not { } agent) return;
        agent.SetSkillCallback(AddPlayerUseSkillCommand);
        agent.SetMoveCallback(AddPlayerMoveToTargetCommand);
        agent.SetRushCallback(AddPlayerRushCommand);
    }

    /// <summary>The frozen model ignores the release of a stick.</summary>
    public override void EndState() => JoyStrickInWorldDir = Vector3.Zero;

    public override bool PressButtonDown(int index)
    {
        if (aiAgent?.TryManualUseSkill(index) != true) return false;
        JumpPointManager.Instance.CancelJumpTask();
        btnApplyTime = clock.Time;
        return true;
    }

    public override void HoldButton(int index, float passTime) { }

    public override void ReleaseButtonUp(int index) { }

    public override void PressJoystrick()
    {
        commandFrame = null;
        TakeControl();
    }

    public override void ReleaseJoystrick()
    {
        aiAgent?.Interrupt();
        JoyStrickInWorldDir = Vector3.Zero;
        // A tap ends with a release of the stick. An Idle command after the tap's command would make the queue drop it.
        if (commandFrame == clock.Frame) return;
        if (player is not { ActStateControl: { currentState: MoveState } control } runner) return;
        control.ForceEndCurrentHandler(IdleState);
        var idle = new IdleMotionCommand(clock.Time) { faceDir = runner.Forward, idlePos = runner.Pos };
        SendStopActionToServer(idle);
        runner.EnqueueCommand(idle);
    }

    /// <summary>Heads for the point one metre ahead, so the player stops soon after the events end.</summary>
    public override void MoveJoystrick(Vector2 dir)
    {
        if (!CanApplyMove(dir) || !float.IsFinite(dir.LengthSquared())) return;
        aiAgent?.Interrupt();
        if (CamManager.Instance.MainCam is { } camera)
        {
            var inWorld = Vector3.Transform(new Vector3(dir.X, 0, dir.Y), camera.Transform.Rotation);
            JoyStrickInWorldDir = inWorld.Horizontal().Normalized();
        }
        // As on release: a held stick must not make the queue drop the skill of a double tap.
        if (commandFrame == clock.Frame) return;
        if (player is not { ActStateControl: { } control } runner || !control.IsInOrCanEnter(MoveState)) return;
        AddPlayerMoveCommand(runner.Pos, JoyStrickInWorldDir);
    }

    /// <param name="groundPos">Zero if the tap hit no ground.</param>
    public override void ClickGround(Vector3 groundPos)
    {
        if (player is not { } runner || groundPos.Near(Vector3.Zero) || !float.IsFinite(groundPos.LengthSquared())) return;
        TakeControl();
        MoveForTap(runner.Pos, groundPos - runner.Pos);
    }

    public override void DoubleClickGround(Vector3 groundPos) => aiAgent?.TryUseRushSkill();

    public override void SelectActor(Actor? act)
    {
        if (act == null) return;
        aiAgent?.Interrupt();
        switch (act.ActData.ActorType)
        {
            case EActorType.Collection:
                NotificationManager.Instance.PostMessage(ENotificationInfo.ClickCollection, act.GUID);
                break;
            case EActorType.Stone:
                NotificationManager.Instance.PostMessage(ENotificationInfo.ClickStone, act.GUID);
                WorshipManager.Instance.currentSelectActor = act;
                break;
            default:
                ApproachAndLock(act);
                break;
        }
        BattleTargetManager.Instance.HandSelectLockedTargetMsg(act);
    }

    public override void TabButtonPress() => BattleTargetManager.Instance.TabChangeLockedTarget();

    public override bool AIButtonPress()
    {
        if (aiAgent is not { } agent) return false;
        var active = !agent.IsAIButtonActive;
        SkillsOnPlayerManager.Instance.ChangeAIState(active, false);
        return active;
    }

    public override void Zoom(float delta) => CamManager.Instance.DealZoomValue(delta);

    public bool CanApplyMove(Vector2 dir) => clock.Time - btnApplyTime > SkillGraceTime;

    public void AddPlayerMoveCommand(Vector3 startPos, Vector3 deltaDir) => player?.EnqueueCommand(
        new MoveMotionCommand(clock.Time) { basePos = startPos, deltaPos = deltaDir, callback = onMoveFinish });

    public void AddPlayerMoveToTargetCommand(Vector3 startPos, Vector3 deltaDir) => AddPlayerMoveCommand(startPos, deltaDir);

    public void AddPlayerRushCommand(Vector3 startPos, Vector3 deltaDir)
    {
        var rush = new RushMotionCommand(clock.Time) { basePos = startPos, deltaPos = deltaDir, callback = onMoveFinish };
        SendRushActionToServer(rush);
        player?.EnqueueCommand(rush);
    }

    public void AddPlayerUseSkillCommand(int groupIndex, int skillIndex)
    {
        if (player is not { IsTelePort: false } caster) return;
        if (groupIndex < 0) SendSkillWithoutAni(skillIndex);
        else if (skills.Cast(caster, groupIndex, skillIndex)) commandFrame = clock.Frame;
    }

    public void SendSkillToServer(SkillIndexMotionCommand command)
    {
        if (player is { } caster) skills.Send(caster, command);
    }

    public void SendSkillWithoutAni(int skillID)
    {
        if (player is { } caster) skills.SendWithoutMotion(caster, skillID);
    }

    public void AsynSendSkillToServer(CastSkillReq csr) => skills.Send(csr);

    public void OnMoveFinish() => JumpPointManager.Instance.ResumeBattleAfterTravel();

    public void SendStopActionToServer(IdleMotionCommand idle)
    {
        if (player is { } runner) MoveRequests.SendStopMoveReqToServer(runner, idle.idlePos);
    }

    public void SendRushActionToServer(RushMotionCommand rush)
    {
        if (player is { } runner) MoveRequests.SendRushReqToServer(runner, rush.basePos, rush.basePos + rush.deltaPos);
    }

    void TakeControl()
    {
        aiAgent?.Interrupt();
        JumpPointManager.Instance.CancelJumpTask();
    }

    void MoveForTap(Vector3 start, Vector3 offset)
    {
        commandFrame = clock.Frame;
        AddPlayerMoveToTargetCommand(start, offset);
    }

    /// <summary>Walks until the two bodies touch.</summary>
    void ApproachAndLock(Actor target)
    {
        if (player is not { } runner) return;
        JumpPointManager.Instance.CancelJumpTask();
        var offset = target.Pos - runner.Pos;
        var gap = offset.Length() - target.ActData.Radius - runner.ActData.Radius;
        if (gap > 0) MoveForTap(runner.Pos, offset.Normalized() * gap);
        BattleTargetManager.Instance.HandSelectLockedTarget(target);
    }
}
