using System.Numerics;

namespace Vorn.Server;

/// <summary>One motion of a skill that a creature has started.</summary>
/// <param name="Facing">A horizontal unit vector.</param>
/// <param name="Start">On the map's clock.</param>
/// <param name="Target">The uid of the creature that the caster aims at; 0 for none.</param>
sealed record Cast(Skill Skill, int MotionIndex, Vector3 Origin, Vector3 Facing, double Start, uint Target)
{
    public SkillMotion Motion => Skill.Motions[MotionIndex];

    public double KeyTime => Start + Motion.Key;

    public double EndTime => Start + Motion.Length;

    /// <summary>Returns the origin, or for a dash the position that it has reached at this time of the motion.</summary>
    public Vector3 PositionAt(float time, Ground ground)
    {
        if (Skill.DashSpeed == 0) return Origin;
        var length = MathF.Min(Skill.DashSpeed * time, Skill.Row.dashdist);
        return ground.FindLanding(Origin, Origin + (Facing * length));
    }
}
