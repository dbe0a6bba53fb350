namespace Vorn.Core;

/// <summary>One queued hit check.</summary>
public struct CatchVO
{
    public uint casterID;

    /// <summary>In seconds of game time.</summary>
    public float castTime;

    public int releaseTimes;
    public SkillEffectEContAfterOp? skillRange;
    public BindArtEffectVO artFX;

    public readonly bool IsNull => casterID == 0;
}
