namespace Vorn.Core;

/// <summary>One hit range of a motion, with its progress. Times are seconds since the motion started.</summary>
public struct RunningSkillRange
{
    /// <summary>A chance of 100 %, in ten-thousandths.</summary>
    const uint Certain = 10000;

    /// <summary>Releases since the motion started.</summary>
    public int castedTimes;

    public SkillRangeVO rangevo;

    /// <summary>Null if the table has no such row; the range then never releases.</summary>
    public SkillEffectEContAfterOp? skillEffectECont;

    public readonly float FirstCastTime => rangevo.castTime;
    public readonly int SkillEffectID => rangevo.skillRangeVOID;
    public readonly float ReleaseDT => skillEffectECont?.releaseDT ?? 0;
    public readonly float AtkTimes => skillEffectECont?.atkTimes ?? 0;

    /// <summary>The chance of a release, in ten-thousandths.</summary>
    public readonly uint randomValue => skillEffectECont is { chance: > 0 and var chance } ? chance : Certain;

    /// <summary>The skill effect id of the parent range; 0 for none.</summary>
    public readonly uint parentID => skillEffectECont?.parentID ?? 0;

    internal readonly bool IsDue(float passTime) =>
        castedTimes < AtkTimes && passTime >= FirstCastTime + (ReleaseDT * castedTimes);
}
