namespace Vorn.Core;

public enum EMotionCauseTime { Now, AfterKeyTime }

/// <summary>Names the motion that follows the current one.</summary>
public record struct MotionCause
{
    const int NullId = -1, FinishId = -2;

    /// <summary>A <see cref="MotionInGroup.motionID"/>.</summary>
    public int toPlaySkillID;

    public int toPlayGroupID;
    public EMotionCauseTime motionCauseTime;

    /// <summary>There is no follow-up yet.</summary>
    public static MotionCause NullMotionCause => new() { toPlaySkillID = NullId, toPlayGroupID = NullId };

    /// <summary>The group is finished.</summary>
    public static MotionCause FinishMotionCause => new() { toPlaySkillID = FinishId, toPlayGroupID = FinishId };

    public static bool IsNullMotionCause(MotionCause cause) => cause is { toPlaySkillID: NullId, toPlayGroupID: NullId };

    public static bool IsFinishMotionCause(MotionCause cause) => cause is { toPlaySkillID: FinishId, toPlayGroupID: FinishId };
}
