namespace Vorn.Core;

/// <summary>
/// Decides what a button press does to a playing motion. A press shortly before the key frame is remembered and applied later;
/// a press shortly after it is applied at once. All times are seconds since the motion started.
/// </summary>
sealed class ComboWindows(List<MotionLogicPair>? pairs, float hardTimeKeyFrame)
{
    readonly MotionLogicPair[] logicPairList = [.. pairs ?? []];
    MotionCause toPlayCause = MotionCause.NullMotionCause;

    public void Clear() => toPlayCause = MotionCause.NullMotionCause;

    /// <summary>Returns the follow-up to play at once, or the null cause.</summary>
    public MotionCause Press(float time)
    {
        foreach (var pair in logicPairList)
        {
            if (!CheckNormalCondition(pair.condition, time)) continue;
            if (time >= hardTimeKeyFrame) return pair.cause;
            toPlayCause = pair.cause;
            break;
        }
        return MotionCause.NullMotionCause;
    }

    public MotionCause CheckCachedMotion(float time) =>
        toPlayCause.motionCauseTime == EMotionCauseTime.AfterKeyTime && time < hardTimeKeyFrame
            ? MotionCause.NullMotionCause
            : Release();

    /// <summary>Returns and forgets the remembered follow-up.</summary>
    public MotionCause Release()
    {
        var cause = toPlayCause;
        Clear();
        return cause;
    }

    bool CheckNormalCondition(MotionCondition condition, float time) =>
        condition is { conditionType: EMotionConditionType.Normal, parm: [var after, var before, ..] }
        && time >= hardTimeKeyFrame - before && time <= hardTimeKeyFrame + after;
}
