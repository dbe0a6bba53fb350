namespace Vorn.Core;

/// <summary>The values of the skill table's <c>needTarget</c> column.</summary>
static class SkillTargeting
{
    /// <summary>The skill can be cast with or without a target.</summary>
    public const uint Optional = 0;

    public const uint Required = 1;

    /// <summary>Returns whether the skill is cast on the caster, so that no distance matters.</summary>
    public static bool IsSelf(uint needTarget) => needTarget is 2 or 3;

    /// <summary>Unknown values count as <see cref="Required"/>.</summary>
    public static bool NeedsTarget(uint needTarget) => needTarget != Optional && !IsSelf(needTarget);
}
