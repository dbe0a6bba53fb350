namespace Vorn.Core;

/// <summary>The arithmetic of one cooldown. All times are seconds of game time.</summary>
struct Cooldown(float maxCD)
{
    /// <summary>Null while the skill has not been cast.</summary>
    float? lastCastTime;

    public readonly float Duration => maxCD;

    public void Start(float now) => lastCastTime = now;

    public void Reset() => lastCastTime = null;

    /// <summary>Moves the last cast to where it leaves this much of the cooldown.</summary>
    public void SetRemaining(float seconds, float now) => lastCastTime = now - (maxCD - seconds);

    /// <summary>A last cast in the future is moved to now, so that no cooldown runs longer than its duration.</summary>
    public float Elapsed(float now)
    {
        if (lastCastTime > now) lastCastTime = now;
        return now - (lastCastTime ?? 0);
    }

    public float Remaining(float now) => lastCastTime == null ? 0 : Math.Max(maxCD - Elapsed(now), 0);
}
