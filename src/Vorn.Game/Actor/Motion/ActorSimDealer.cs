using System.Numerics;
using Vorn.Engine;
using static Vorn.Core.MotionCommandPool;

namespace Vorn.Core;

/// <summary>
/// Applies a command first to the logical actor and then, if there is a model, to its state control. An actor without a model
/// glides along its last move, and a model that appears takes over the rest of that move. The local player waits for its model
/// instead: its moves may lead around obstacles, which a glide would cross.
/// </summary>
public sealed class ActorSimDealer(Actor actor)
{
    /// <summary>A glide starts with a jump to this fraction of the way.</summary>
    const float MinProgress = 0.1f;

    Vector3 startPos, targetPos;

    /// <summary>The start and the duration of the glide, in seconds of game time.</summary>
    float startTime, lastTime;

    bool hasEntity;

    bool HasMove => startTime != 0 && !startPos.Near(Vector3.Zero) && !targetPos.Near(Vector3.Zero);

    public void DealCmd(IBaseMotionCommand cmd)
    {
        ApplyData(cmd);
        if (actor.ActStateControl.Exists()) ApplyAni(cmd, actor.ActStateControl);
        // No handler plays the dash that would take the actor there.
        else if (cmd.baseMotionType == EBaseMotionType.SkillID) actor.Pos = Unbox<SkillIDMotionCommand>(cmd).EndPos;
    }

    public void Update()
    {
        if (!hasEntity && actor.IsEntityCreated) OnEntityCreate();
        else if (hasEntity && !actor.IsEntityCreated) OnEntityDisapear();
        UpdateOnEntityDisapear();
    }

    public void ResetData()
    {
        startTime = 0;
        lastTime = 0;
        startPos = Vector3.Zero;
        targetPos = Vector3.Zero;
    }

    public void OnEntityCreate()
    {
        hasEntity = true;
        if (!HasMove || !actor.ActStateControl.Exists()) return;
        // Without the glide's initial jump, which would put the model ahead of the server for the whole walk.
        var elapsed = App.Current.Clock.Time - startTime;
        if (elapsed < lastTime && !actor.IsUnderPlayControl) actor.Pos = Vector3.Lerp(startPos, targetPos, elapsed / lastTime);
        actor.ActStateControl.RunToward(new MoveMotionCommand(0) { basePos = actor.Pos, deltaPos = targetPos - actor.Pos });
    }

    public void OnEntityDisapear() => hasEntity = false; // sic

    public void UpdateOnEntityDisapear()
    {
        if (hasEntity || !HasMove || actor.IsUnderPlayControl) return;
        var elapsed = App.Current.Clock.Time - startTime;
        if (elapsed < lastTime)
        {
            actor.Pos = Vector3.Lerp(startPos, targetPos, Math.Max(elapsed / lastTime, MinProgress));
            return;
        }
        actor.Pos = targetPos;
        actor.IsStartMove = false;
        ResetData();
    }

    /// <summary>Returns where a command puts the actor; zero leaves it in place.</summary>
    static Vector3 PositionOf(IBaseMotionCommand cmd) => cmd.baseMotionType switch
    {
        EBaseMotionType.Idle => Unbox<IdleMotionCommand>(cmd).idlePos,
        EBaseMotionType.Move => Unbox<MoveMotionCommand>(cmd).basePos,
        EBaseMotionType.Rush => Unbox<RushMotionCommand>(cmd).basePos,
        EBaseMotionType.SkillIndex => Unbox<SkillIndexMotionCommand>(cmd).startPos,
        EBaseMotionType.SkillID => Unbox<SkillIDMotionCommand>(cmd).startPos,
        EBaseMotionType.Stop => Unbox<StopMotionCommand>(cmd).idlePos,
        EBaseMotionType.Die => Unbox<DieMotionCommand>(cmd).pos,
        EBaseMotionType.Relive => Unbox<ReliveMotionCommand>(cmd).basePos,
        EBaseMotionType.KnockGroup => Unbox<KnockGroupMotionCommand>(cmd).startPos,
        EBaseMotionType.KnockIndex => Unbox<KnockIndexMotionCommand>(cmd).startPos,
        EBaseMotionType.StandUp => Unbox<StandUpMotionCommand>(cmd).idlePos,
        EBaseMotionType.Teleport => Unbox<TeleportMotionCommand>(cmd).idlePos,
        EBaseMotionType.Fun => Unbox<FunMotionCommand>(cmd).idlePos,
        _ => Vector3.Zero,
    };

    static void ApplyAni(IBaseMotionCommand cmd, ActorStateControl control)
    {
        switch (cmd.baseMotionType)
        {
            case EBaseMotionType.Idle: control.Idle(Unbox<IdleMotionCommand>(cmd)); break;
            case EBaseMotionType.Move: control.RunToward(Unbox<MoveMotionCommand>(cmd)); break;
            case EBaseMotionType.Rush: control.RushToward(Unbox<RushMotionCommand>(cmd)); break;
            case EBaseMotionType.SkillIndex: control.UseSkill(Unbox<SkillIndexMotionCommand>(cmd)); break;
            case EBaseMotionType.SkillID: control.UseSkill(Unbox<SkillIDMotionCommand>(cmd)); break;
            case EBaseMotionType.Stop: control.ForceStop(Unbox<StopMotionCommand>(cmd)); break;
            case EBaseMotionType.Die: control.DieCommand(Unbox<DieMotionCommand>(cmd)); break;
            case EBaseMotionType.Relive: control.Relive(Unbox<ReliveMotionCommand>(cmd)); break;
            case EBaseMotionType.Hurt: control.OnHurt(Unbox<HurtMotionCommand>(cmd)); break;
            case EBaseMotionType.KnockGroup: control.OnKnock(Unbox<KnockGroupMotionCommand>(cmd)); break;
            case EBaseMotionType.KnockIndex: control.OnKnock(Unbox<KnockIndexMotionCommand>(cmd)); break;
            case EBaseMotionType.StandUp: control.DoStandUpAction(Unbox<StandUpMotionCommand>(cmd)); break;
            case EBaseMotionType.Teleport: control.Teleport(Unbox<TeleportMotionCommand>(cmd)); break;
            case EBaseMotionType.Story: control.DoStroyAction(Unbox<StoryMotionCommand>(cmd)); break;
            case EBaseMotionType.Fun: control.DoFunAction(Unbox<FunMotionCommand>(cmd)); break;
            case EBaseMotionType.Collect: control.Collect(Unbox<CollectMotionCommand>(cmd)); break;
            case EBaseMotionType.TriggerSkill: control.TriggerSkill(Unbox<TriggerSkillMotionCommand>(cmd)); break;
        }
    }

    void ApplyData(IBaseMotionCommand cmd)
    {
        // These two don't end a walk on the server.
        if (cmd.baseMotionType is EBaseMotionType.Hurt or EBaseMotionType.TriggerSkill) return;
        ResetData();
        var isWalk = cmd.baseMotionType is EBaseMotionType.Move or EBaseMotionType.Rush;
        // After a key motion the next walk may be waiting already.
        if (!isWalk && actor.ActKeyFrameQueue.IsEmpty) actor.IsStartMove = false;
        switch (cmd.baseMotionType)
        {
            case EBaseMotionType.Move:
                var move = Unbox<MoveMotionCommand>(cmd);
                StartGlide(move.basePos, move.deltaPos, actor.Speed);
                break;
            case EBaseMotionType.Rush:
                var rush = Unbox<RushMotionCommand>(cmd);
                StartGlide(rush.basePos, rush.deltaPos, rush.SpeedFor(actor));
                break;
            case EBaseMotionType.Die:
                actor.IsDead = true;
                actor.ActData.HP = 0;
                break;
            case EBaseMotionType.Relive: actor.IsDead = false; break;
            case EBaseMotionType.Teleport: actor.IsTelePort = false; break;
        }
        actor.Pos = PositionOf(cmd);
    }

    void StartGlide(Vector3 start, Vector3 offset, float speed)
    {
        startPos = start;
        targetPos = start + offset;
        startTime = App.Current.Clock.Time;
        lastTime = speed > 0 ? offset.Length() / speed : 0;
    }
}
