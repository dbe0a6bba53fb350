namespace Vorn.Core;

public enum EBaseMotionType
{
    Idle,
    Move,
    Rush,
    SkillIndex,
    SkillID,
    Stop,
    Die,
    Relive,
    Hurt,
    KnockGroup,
    KnockIndex,
    StandUp,
    Teleport,
    Story,
    Fun,
    Collect,
    TriggerSkill,
}

/// <summary>Something for an actor to do. Every kind is a struct, so each receiver has its own copy.</summary>
public interface IBaseMotionCommand
{
    EBaseMotionType baseMotionType { get; }

    /// <summary>The game time in seconds from which the command is due.</summary>
    float ClientTime { get; }
}
