/*
 * Turns a skill choice into a request to the server and a motion command in the player's queue.
 * Cast plans the skill and its target, then plays it at once or hands it to a navigation whose
 * callback plays it later. Play builds one command for both the request and the motion, so the two
 * agree on start and direction. Skills without a motion skip this path and are just sent. Both
 * kinds of request end in the same Send, which remembers the last time stamp.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>Aims the player's skill, sends the request and queues the motion without waiting for the server.</summary>
sealed class PlayerSkillCaster
{
    /// <summary>As a group index: the skill has no motion.</summary>
    public const int NoGroup = -1;

    const float CentimetresPerMetre = 100;

    readonly Clock clock = App.Current.Clock;
    ulong lastTimestamp;

    /// <summary>Casts at once, or after a travel if the target is a distant monster.</summary>
    /// <returns>Whether a command was queued now.</returns>
    public bool Cast(Actor player, int groupIndex, int skillIndex)
    {
        if (player.ActStateControl is not { } control) return false;
        if (SkillTable.GetSkillSumByID(control.GetSkillID(groupIndex)) is not { } skill) return false;
        player.LastCastSkillTime = clock.Time;
        player.NeedPostIdleLongTimeCommand = true;
        // A dash goes straight ahead and takes no target, so it also fails the distance test below
        // and is cast at once.
        var target = skill.dashspeed > 0 ? null : BattleTargetManager.Instance.GetTarget();
        var cast = new PlannedCast(player, skill, groupIndex, skillIndex, target);
        if (target is { ActData.ActorType: EActorType.Monster } && !JumpPointManager.Instance.IsNearby(target.Pos))
        {
            PlayOnArrival(cast, target.Pos);
            // Nothing is in the queue yet, so the caller must not mark this frame as one that
            // queued a command.
            return false;
        }
        Play(cast);
        return true;
    }

    public void Send(Actor player, in SkillIndexMotionCommand command)
    {
        // Tested again although the online model tests it before Cast: a skill played on arrival
        // comes later, when a teleport may have begun.
        if (player.IsTelePort || player.ActStateControl?.GetSkillHandler() is not { } handler) return;
        if (handler.GetGroupByIndex(command.groupIndex) is not { } group) return;
        var request = NewRequest(player, group.GroupID, command.startPos, command.dir);
        request.motionId = group.GetBaseSkillByIndex(command.skillIndex)?.MotionID ?? 0;
        request.timestamp = (ulong)command.timeStamp;
        request.dupId = LevelManager.Instance.CurrentDupID;
        // The target id comes from the AI agent, not from the command; with another kind of agent
        // it keeps its default.
        if (player.aiAgent is PlayerAIAgent agent) request.targetId = agent.SkillTarget;
        Send(request);
    }

    public void SendWithoutMotion(Actor player, int skillId)
    {
        if (SkillTable.GetSkillSumByID(skillId) is not { } skill) return;
        var target = SkillTargeting.IsSelf(skill.needTarget) ? player : BattleTargetManager.Instance.LockedTarget;
        // With no target, or the player as target, the offset would be missing or zero, so the
        // facing direction is sent instead.
        var dir = target == null || target == player ? player.ToFaceDir : target.Pos - player.Pos;
        var request = NewRequest(player, skillId, player.Pos, dir);
        request.targetId = target?.GUID ?? 0;
        Send(request);
        if (skill.needTarget != SkillTargeting.Required) return;
        (player.aiAgent as PlayerAIAgent)?.CheckActorRiderStateInAnswerDupGroup();
    }

    /// <summary>A repeated time stamp is logged, but sent all the same. A skill without a motion has no time stamp.</summary>
    public void Send(CastSkillReq request)
    {
        if (request.timestamp != 0 && request.timestamp == lastTimestamp)
        {
            CustomDebug.LogError($"***********前端释放SyncCastSkillRsp技能时间过近 uid：{request.uid},targetID:{request.targetId}"
                + $",skillID:{request.skillId},lastTimestamp:{lastTimestamp},timeStamp:{request.timestamp}"
                + $",frameCount:{clock.Frame}");
        }
        lastTimestamp = request.timestamp;
        NetworkManager.Instance.Send(EProtocol.CastSkillReq, request);
    }

    static CastSkillReq NewRequest(Actor player, int skillId, Vector3 pos, Vector3 dir) => new()
    {
        uid = player.GUID,
        skillId = skillId,
        pos = ProtobufTool.ChangeVector3ToPVector3(pos),
        dir = ProtobufTool.ChangeVector3ToPVector3(dir),
    };

    /// <summary>
    /// The plan keeps the skill and target chosen at the time of the button, whatever is locked on
    /// arrival. The callback also runs for a navigation that did not arrive: the skill is then
    /// dropped, but the AI is switched on either way.
    /// </summary>
    void PlayOnArrival(PlannedCast cast, Vector3 goal) => JumpPointManager.Instance.AddNavigationPos(goal, hasArrived =>
    {
        if (hasArrived) Play(cast);
        SkillsOnPlayerManager.Instance.ChangeAIState(true, false);
    });

    /// <summary>Aims from where the player stands now, since the command also puts the player at its start position.</summary>
    void Play(in PlannedCast cast)
    {
        var (player, skill, groupIndex, skillIndex, target) = cast;
        var forward = player.Forward;
        // A dashspeed of 600 gives a speed of 6. Without a dash, the direction is the offset to
        // the target's present position; a null target makes the whole subtraction null, which
        // falls back to forward.
        var command = new SkillIndexMotionCommand(clock.Time)
        {
            groupIndex = groupIndex,
            skillIndex = skillIndex,
            startPos = player.Pos,
            speed = skill.dashspeed / CentimetresPerMetre,
            dir = skill.dashspeed > 0 ? forward * skill.dashdist : target?.Pos - player.Pos ?? forward,
            targetID = target?.GUID ?? 0,
        };
        Send(player, command);
        player.EnqueueCommand(command);
    }

    readonly record struct PlannedCast(Actor Player, SkillSumEContCS Skill, int GroupIndex, int SkillIndex, Actor? Target);
}
