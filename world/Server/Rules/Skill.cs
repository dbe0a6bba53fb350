using CusProtobuf;

namespace Vorn.Server;

/// <summary>One blow of a motion. Times are in seconds from the start of the motion.</summary>
/// <param name="EffectId">The row of the skill effect table.</param>
sealed record Strike(int EffectId, float Time, HitArea Area, StrikeRule Rule);

/// <param name="Key">From this time on, the next motion may interrupt this one.</param>
/// <param name="Warns">True if clients show the area before it is hit.</param>
sealed record SkillMotion(float Length, float Key, bool Warns, Strike[] Strikes);

/// <param name="Motions">Several for a combo; none for a skill that is cast without an animation.</param>
sealed record Skill(SkillSumEContCS Row, SkillMotion[] Motions, SkillRule Rule)
{
    const int FollowerType = 31, ChildType = 51;

    public int Id => (int)Row.id;

    /// <summary>A follower's or child's attack. It hits only its owner's target, and is never critical.</summary>
    public bool IsAssist => Row.type is FollowerType or ChildType;

    /// <summary>In metres per second; 0 for a skill that doesn't move its caster.</summary>
    public float DashSpeed => Row.dashspeed / 100f;
}
