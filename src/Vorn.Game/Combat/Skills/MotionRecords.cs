using System.Buffers;

namespace Vorn.Core;

// The motion configuration inside an EntityVO. All records compare by value, and a missing list equals an empty one.

/// <summary>The groups of one character state.</summary>
public record struct GroupsInState
{
    /// <summary>The state's id minus one: 0 is Born, 11 is Stand.</summary>
    public int groupType;

    public List<GroupInGroups>? groupInGroupsArray;

    public readonly bool Equals(GroupsInState other) =>
        groupType == other.groupType && CompareList<GroupInGroups>.compare(groupInGroupsArray, other.groupInGroupsArray);

    public override readonly int GetHashCode() => groupType;
}

/// <summary>Motions that chain into each other, such as the blows of a combo.</summary>
public record struct GroupInGroups
{
    /// <summary>In the Skill state, the skill id.</summary>
    public int groupID;

    public List<MotionInGroup>? motionInGroupList;

    /// <summary>The group interrupts a motion whose current level is not higher than this.</summary>
    public int groupLevel;

    public readonly bool Equals(GroupInGroups other) =>
        groupID == other.groupID && groupLevel == other.groupLevel
        && CompareList<MotionInGroup>.compare(motionInGroupList, other.motionInGroupList);

    public override readonly int GetHashCode() => HashCode.Combine(groupID, groupLevel);
}

/// <summary>One animation with the hit ranges, effects, sounds and camera shakes that run on its clock.</summary>
public record struct MotionInGroup
{
    /// <summary>Unique within the group; causes name their follow-up by it.</summary>
    public int motionID;

    /// <summary>Shows a warning on the ground for the earliest hit range.</summary>
    public bool needShowAlarm;

    public List<MotionLogicPair>? logicPair;
    public BaseMotionData currentMotionData;
    public PropertyInMotion motionPropoerty; // sic
    public List<SkillRangeVO>? rangevoList;
    public List<BindArtEffectVO>? artEffectVOList;
    public List<BindAudioVO>? audioVOList;
    public List<CamShakeVO>? camShakeVOList;

    public readonly bool Equals(MotionInGroup other) =>
        motionID == other.motionID && needShowAlarm == other.needShowAlarm && currentMotionData == other.currentMotionData
        && CompareList<MotionLogicPair>.compare(logicPair, other.logicPair)
        && CompareList<SkillRangeVO>.compare(rangevoList, other.rangevoList)
        && CompareList<BindArtEffectVO>.compare(artEffectVOList, other.artEffectVOList)
        && CompareList<BindAudioVO>.compare(audioVOList, other.audioVOList)
        && CompareList<CamShakeVO>.compare(camShakeVOList, other.camShakeVOList);

    public override readonly int GetHashCode() => HashCode.Combine(motionID, currentMotionData);
}

/// <summary>The animation of a motion. Times are in seconds.</summary>
public record struct BaseMotionData
{
    static readonly SearchValues<string> LoopingNames =
        SearchValues.Create(["run", "idle", "rush", "hitloop", "awake"], StringComparison.Ordinal);

    /// <summary>The animator state to play.</summary>
    public string? aniName;

    public float aniTime;

    /// <summary>Stored only; the client doesn't read them.</summary>
    public bool joystickAffectRot, joystickAffectPos;

    public float keyFrameTime;

    /// <summary>The level needed to interrupt the motion before its key frame, and from the key frame on.</summary>
    public int beforeLevel, afterLevel;

    /// <summary>Whether the motion repeats until it is interrupted. The name decides, not the clip.</summary>
    internal readonly bool Loops => aniName.AsSpan().ContainsAny(LoopingNames);
}

public record struct PropertyInMotion;

/// <summary>A hit range of a motion.</summary>
public record struct SkillRangeVO
{
    /// <summary>A row of the skill effect table.</summary>
    public int skillRangeVOID;

    /// <summary>Seconds into the motion.</summary>
    public float castTime;
}

/// <summary>The follow-up to play when a condition holds.</summary>
public record struct MotionLogicPair
{
    public MotionCondition condition;
    public MotionCause cause;
}

public enum EMotionConditionType { End, Normal, SavePower, CatchSucceed, Hitback }

public record struct MotionCondition
{
    public EMotionConditionType conditionType;

    /// <summary>For <see cref="EMotionConditionType.Normal"/>: the seconds after and before the key frame for a press.</summary>
    public float[]? parm;

    public readonly bool Equals(MotionCondition other) =>
        conditionType == other.conditionType && CompareList<float>.compare(parm, other.parm);

    public override readonly int GetHashCode() => (int)conditionType;
}
