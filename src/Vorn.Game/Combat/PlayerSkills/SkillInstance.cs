using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The cooldown of one skill, on the game clock.</summary>
public sealed class SkillInstance(int id)
{
    /// <summary>Seconds by which a server cooldown is shortened, to allow for the request's way to the server.</summary>
    public const float errorTime = 0.1f;

    public const int manualRushSkillID = 1;

    const float RushCooldown = 0.5f;

    readonly Clock clock = App.Current.Clock;
    Cooldown cooldown = new(DurationOf(id));

    public int ID => id;

    /// <summary>Seconds.</summary>
    public float MaxCD => cooldown.Duration;

    public void CastSkill() => cooldown.Start(clock.Time);

    public void ResetCD() => cooldown.Reset();

    public float passTimeSinceLastCast() => cooldown.Elapsed(clock.Time);

    /// <summary>Seconds; 0 when the skill is ready.</summary>
    public float GetRemainCD() => cooldown.Remaining(clock.Time);

    /// <param name="timeStamp">The server time in milliseconds from which the skill can be used.</param>
    public void SetCanUseSkillTimeStamp(long timeStamp)
    {
        var now = TimeManager.Instance.NowTime;
        var milliseconds = Math.Max(timeStamp, now) - now;
        cooldown.SetRemaining((milliseconds * 0.001f) - errorTime, clock.Time);
    }

    static float DurationOf(int skillID)
    {
        if (skillID == manualRushSkillID) return RushCooldown;
        if (SkillTable.GetSkillSumByID(skillID) is { } row) return row.cd;
        CustomDebug.Log($"技能表中找不到:{skillID}");
        return 0;
    }
}
