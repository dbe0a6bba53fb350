using System.Numerics;

namespace Vorn.Core;

/// <summary>One hit on one actor.</summary>
public struct CatchResultVO
{
    public uint casterID;

    /// <summary>The world x and z of the point away from which a killed actor is flung.</summary>
    public Vector2 forceCenterPos;

    public SkillEffectEContAfterOp? skillRange;

    /// <summary>The effect to show on the target.</summary>
    public BindArtEffectVO artFX;

    public readonly bool IsNull => casterID == 0;
}
