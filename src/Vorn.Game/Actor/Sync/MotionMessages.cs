/*
 * Looks up the actor that a message names, reads the vectors it carries and queues a motion
 * command on that actor; an unknown actor ends the handler. A vector that can't be read makes the
 * handler drop the message, except for stop and revive, which fall back on values that leave the
 * actor in place. The start, stop and idle handlers also keep IsStartMove, which the damage
 * handler reads to decide whether a hit may interrupt the actor. Death and revival post notices as
 * well, before their command is queued.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Core;

/// <summary>
/// Replays the server's motion messages as commands that are due at once. The local player's own moves and casts were predicted,
/// so their echoes are ignored.
/// </summary>
static class MotionMessages
{
    public static void OnReceiveStartMoveRsp(StartMoveRsp message)
    {
        // The pattern also fails on null, so one test covers both an unknown actor and the locally
        // controlled one.
        if (Find(message.uid) is not { IsUnderPlayControl: false } actor) return;
        if (!TryRead(message, actor, message.pos, out var start) || !TryRead(message, actor, message.des, out var goal)) return;
        // A small disagreement is absorbed into the move instead of showing as a jump.
        if (ActorManager.enableSmoothMovement && Vector3.Distance(actor.Pos, start) < ActorManager.smoothMoveThreshold)
        {
            start = actor.Pos;
        }
        // The delta is taken after start may have been replaced, so the move still ends at the
        // goal. With an actor at x = 10.5, a sent start of 10 within the threshold and a goal of
        // 20, the delta is 9.5.
        actor.EnqueueCommand(new MoveMotionCommand(0) { basePos = start, deltaPos = goal - start, isForce = !actor.IsDead });
        actor.IsStartMove = true;
    }

    public static void OnReceiveStopMoveRsp(StopMoveRsp message)
    {
        if (Find(message.uid) is not { } actor) return;
        // The current position is the fallback, so a missing or unreadable position still stops
        // the actor, where it stands.
        var stop = actor.Pos;
        if (message.pos == null) CustomDebug.Log("EProtocol.StopMoveRsp中，传回的位置未赋值");
        else if (TryRead(message, actor, message.pos, out var given)) stop = given;
        if (actor.IsUnderPlayControl) return;
        // A short gap is closed by placing the actor at the stop position. A gap at or above the
        // threshold is walked instead: with a threshold of 2, an actor at x = 3 told to stop at 8
        // gets a move of 5.
        if (!ActorManager.enableSmoothMovement || Vector3.Distance(actor.Pos, stop) < ActorManager.smoothStopThreshold)
        {
            actor.EnqueueCommand(new StopMotionCommand(0) { idlePos = stop });
        }
        else
        {
            var way = stop - actor.Pos;
            actor.EnqueueCommand(new MoveMotionCommand(0) { basePos = actor.Pos, deltaPos = way, isForce = !actor.IsDead });
        }
        // Cleared even when a closing walk was just queued, so a hit during that walk may play the
        // hurt motion.
        actor.IsStartMove = false;
    }

    public static void OnReceiveSyncSetIdleRsp(SetIdleRsp message)
    {
        // Unlike a stop, this needs a readable position. It also applies to the locally controlled
        // actor.
        if (Find(message.uid) is not { } actor || !TryRead(message, actor, message.pos, out var pos)) return;
        actor.EnqueueCommand(new StopMotionCommand(0) { idlePos = pos });
        actor.IsStartMove = false;
    }

    public static void OnReceiveSyncStartStandRsp(StartStandRsp message)
    {
        if (Find(message.uid) is not { } actor || !TryRead(message, actor, message.pos, out var pos)) return;
        actor.EnqueueCommand(new StandUpMotionCommand(0) { idlePos = pos });
    }

    public static void OnReceiveSyncStartKnockRsp(StartKnockRsp message)
    {
        if (Find(message.uid) is not { } actor || !TryRead(message, actor, message.pos, out var pos)) return;
        // The reads short-circuit, so only the first bad vector is logged, and no command is built
        // from a partial set.
        if (!TryRead(message, actor, message.dir, out var dir) || !TryRead(message, actor, message.endPos, out var end)) return;
        actor.EnqueueCommand(new KnockIndexMotionCommand(0)
        {
            timeStamp = (long)message.timestamp,
            startPos = pos,
            dir = dir,
            speed = message.knockSpeed,
            endPos = end,
        });
    }

    public static void OnReceiveSyncRushRsp(SyncRushRsp message)
    {
        if (FindOrWarn(message.uid) is not { IsUnderPlayControl: false } actor) return;
        if (!TryRead(message, actor, message.pos, out var start) || !TryRead(message, actor, message.des, out var goal)) return;
        actor.EnqueueCommand(new RushMotionCommand(0)
        {
            basePos = start,
            deltaPos = goal - start,
            speed = message.speed,
            isForce = !actor.IsDead,
        });
    }

    public static void OnReceiveSyncCastSkillRsp(SyncCastSkillRsp message)
    {
        if (Find(message.uid) is not { IsUnderPlayControl: false } actor) return;
        if (!TryRead(message, actor, message.pos, out var pos) || !TryRead(message, actor, message.dir, out var dir)) return;
        // The names cross over: the message's skillId becomes groupID, and its motionId becomes
        // skillID. A dashspeed of 650 gives a speed of 6.5, and a skill without a row gives 0.
        var cast = new SkillIDMotionCommand(0)
        {
            timeStamp = (long)message.timestamp,
            startPos = pos,
            groupID = message.skillId,
            skillID = message.motionId,
            targetID = message.targetId,
            dir = dir,
            // The table holds centimetres per second.
            speed = (SkillTable.GetSkillSumByID(message.skillId)?.dashspeed ?? 0) / 100f,
            isForce = actor.IsOnlinePlayer() && ActorManager.Instance.Player is { } player
                && player.GUID != actor.GUID,
        };
        // A hidden player's cast isn't played, but it has ended the player's walk, and a dash moves the player.
        if (actor.IsHideModel) actor.EnqueueCommand(new StopMotionCommand(0) { idlePos = cast.EndPos });
        else actor.EnqueueCommand(cast);
    }

    /// <summary>
    /// There is no check for local control here, so the local player's triggered skills are queued
    /// too.
    /// </summary>
    public static void OnSyncCastTriggerSkillRsp(SyncCastTriggerSkillRsp message) =>
        FindOrWarn(message.uid)?.EnqueueCommand(new TriggerSkillMotionCommand(message.skillId, (uint)message.targetId));

    public static void OnReceiveSyncActorDieRsp(SyncActorDieRsp message)
    {
        if (Find(message.uid) is not { } actor) return;
        // The command is posted for the local player's death only, the message below for the death
        // of any actor that was found.
        if (actor == ActorManager.Instance.Player) NotificationManager.Instance.PostCommand(NoticeCommand.PlayerDie);
        NotificationManager.Instance.PostMessage(ENotificationInfo.PlayerDie, message);
        actor.EnqueueCommand(new DieMotionCommand(0) { pos = actor.Pos, catchResultVO = KillingHit(message) });
    }

    /// <summary>Without a usable position or direction, the actor revives as it lies: zero means "unchanged".</summary>
    public static void OnReceiveSyncActorReliveRsp(SyncActorReliveRsp message)
    {
        if (Find(message.uid) is not { } actor) return;
        // A missing position is accepted silently, while one that is present but unreadable is
        // logged before the fallback applies.
        var pos = message.pos != null && TryRead(message, actor, message.pos, out var given) ? given : actor.Pos;
        var dir = ProtobufTool.ReadFinite(message.dir) ?? Vector3.Zero;
        if (actor.IsUnderPlayControl)
        {
            // The controlled actor is revived directly and announced first; the queued command
            // then sets position and direction as it does for other actors.
            actor.DoOnRelive();
            NotificationManager.Instance.PostCommand(NoticeCommand.PlayerRelive);
        }
        actor.EnqueueCommand(new ReliveMotionCommand(0) { basePos = pos, dir = dir });
    }

    /// <summary>The hit's force centre decides which way the body is flung.</summary>
    static CatchResultVO KillingHit(SyncActorDieRsp message)
    {
        // Without a range for the effect there is no force centre to compute, so the death carries
        // an empty result.
        if (SkillTable.GetSkillRangeByID(message.effectId) is not { } range) return default;
        var check = new CatchVO { casterID = message.killerId, castTime = App.Current.Clock.Time, skillRange = range };
        // Called for the centre it puts out; the returned targets aren't used.
        SimulateCatchManager.Instance.GetTargetsByType(check, out var center);
        return new CatchResultVO { casterID = message.killerId, forceCenterPos = center, skillRange = range };
    }

    static Actor? Find(uint uid) => ActorManager.Instance.GetActorByUID(uid);

    /// <summary>
    /// For messages where an unknown actor should leave a trace in the log; Find alone stays
    /// silent.
    /// </summary>
    static Actor? FindOrWarn(uint uid)
    {
        var actor = Find(uid);
        if (actor == null) CustomDebug.LogWarning($"角色找不到:{uid}");
        return actor;
    }

    /// <summary>
    /// On failure the value is zero, which looks like a real position, so callers must test the
    /// result before using it. The error names the message type and the actor.
    /// </summary>
    static bool TryRead(Message message, Actor actor, PVector3? vector, out Vector3 value)
    {
        var read = ProtobufTool.ReadFinite(vector);
        value = read.GetValueOrDefault();
        if (read.HasValue) return true;
        CustomDebug.LogError($"{message.GetType().Name} for actor {actor.GUID}: a vector is missing or not a number.");
        return false;
    }
}
