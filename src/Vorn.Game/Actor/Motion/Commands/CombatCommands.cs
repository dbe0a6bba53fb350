using System.Numerics;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

// Commands of a fight. A time stamp is in milliseconds since 1970 and seeds the chance rolls, so that all clients roll alike.
// A target id is an actor's uid, 0 for none.

/// <summary>Casts a skill. With a speed other than 0, <see cref="dir"/> is also the offset of a dash.</summary>
public struct SkillIndexMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public long timeStamp = Help.GetCurrentTimeStamp();
    public Vector3 startPos;
    public int groupIndex, skillIndex;
    public uint targetID;
    public Vector3 dir;
    public float speed;
    public BaseDelegate? callback;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.SkillIndex;
    public readonly float ClientTime => clientTime;
}

/// <summary>Casts a skill that is named by the ids of its group and motion, as the server names it.</summary>
public struct SkillIDMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public long timeStamp = TimeManager.Instance.NowTime;
    public Vector3 startPos;
    public int groupID, skillID;
    public uint targetID;
    public Vector3 dir;
    public float speed;
    public BaseDelegate? callback;

    /// <summary>Interrupts whatever is playing, regardless of levels.</summary>
    public bool isForce;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.SkillID;
    public readonly float ClientTime => clientTime;

    /// <summary>Where the cast leaves the actor.</summary>
    internal readonly Vector3 EndPos =>
        speed == 0 ? startPos : NavmeshManager.Instance.FindLanding(startPos, startPos + dir);

    internal readonly SkillIndexMotionCommand ByIndex(int groupIndex, int motionIndex) => new(clientTime)
    {
        timeStamp = timeStamp,
        startPos = startPos,
        groupIndex = groupIndex,
        skillIndex = motionIndex,
        targetID = targetID,
        dir = dir,
        speed = speed,
        callback = callback,
    };
}

public struct DieMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 pos;

    /// <summary>The killing hit; may be empty.</summary>
    public CatchResultVO catchResultVO;

    public BaseDelegate? callback;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Die;
    public readonly float ClientTime => clientTime;
}

public struct ReliveMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 basePos, dir;
    public BaseDelegate? callback;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Relive;
    public readonly float ClientTime => clientTime;
}

public struct HurtMotionCommand(float time, CatchResultVO hit = default) : IBaseMotionCommand
{
    public float clientTime = time;
    public CatchResultVO catchResultVO = hit;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Hurt;
    public readonly float ClientTime => clientTime;
}

/// <summary>A knock that is named by the ids of its group and motion.</summary>
public struct KnockGroupMotionCommand(float time, CatchResultVO hit = default) : IBaseMotionCommand
{
    public float clientTime = time;
    public long timeStamp = Help.GetCurrentTimeStamp();
    public Vector3 startPos;
    public int groupID, skillID;
    public uint targetID;
    public Vector3 dir;
    public float speed;
    public BaseDelegate? callback;
    public CatchResultVO catchResultVO = hit;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.KnockGroup;
    public readonly float ClientTime => clientTime;

    internal readonly KnockIndexMotionCommand ByIndex(int groupIndex, int motionIndex) => new(clientTime)
    {
        timeStamp = timeStamp,
        startPos = startPos,
        groupIndex = groupIndex,
        skillIndex = motionIndex,
        targetID = targetID,
        dir = dir,
        speed = speed,
        callback = callback,
    };
}

/// <summary>Throws the actor into the air; <see cref="speed"/> is the upward speed.</summary>
public struct KnockIndexMotionCommand(float time, CatchResultVO hit = default) : IBaseMotionCommand
{
    public float clientTime = time;
    public long timeStamp = Help.GetCurrentTimeStamp();
    public Vector3 startPos;
    public int groupIndex, skillIndex;
    public uint targetID;
    public Vector3 dir;
    public float speed;
    public Vector3 endPos;
    public BaseDelegate? callback;
    public CatchResultVO catchResultVO = hit;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.KnockIndex;
    public readonly float ClientTime => clientTime;
}

public struct StandUpMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 faceDir, idlePos;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.StandUp;
    public readonly float ClientTime => clientTime;
}

public enum ETriggerSkillType { NormalSkill, DragonSkill }

/// <summary>A passive skill that fired; the actor's state doesn't change.</summary>
public struct TriggerSkillMotionCommand(int skillId, uint targetId) : IBaseMotionCommand
{
    public float clientTime = App.Current.Clock.Time;
    public uint targetId = targetId;
    public int skillId = skillId;
    public ETriggerSkillType triggerSkillType;
    public long timeStamp = Help.GetCurrentTimeStamp();
    public Vector3 startPos;
    public int groupIndex, skillIndex;
    public uint targetID;
    public Vector3 dir;
    public float speed;
    public BaseDelegate? callback;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.TriggerSkill;
    public float ClientTime { readonly get => clientTime; set => clientTime = value; }
    public ETriggerSkillType TriggerSkillType { readonly get => triggerSkillType; set => triggerSkillType = value; }
    public int SkillId { readonly get => skillId; set => skillId = value; }
    public uint TargetId { readonly get => targetId; set => targetId = value; }
}
