namespace Vorn.Core;

static class TrackTrigger
{
    /// <summary>An entry that belongs to a skill effect fires when a hit range releases it; any other fires by time.</summary>
    public static bool IsDue(int skillEffectID, float castTime, List<int>? released, float passTime) =>
        skillEffectID >= 1 ? released != null && released.Contains(skillEffectID) : passTime >= castTime;
}
