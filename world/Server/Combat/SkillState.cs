namespace Vorn.Server;

/// <summary>A creature's cooldowns, its latest cast, and the strikes that have yet to land.</summary>
sealed class SkillState
{
    readonly Dictionary<int, double> readyTimes = [];
    readonly List<(Cast Cast, Strike Strike)> pending = [];

    /// <summary>Null before the first cast and after an interruption.</summary>
    public Cast? Latest { get; private set; }

    /// <summary>
    /// When the next motion may start. An early cast still takes its full time from here on, so a client gains nothing by
    /// using up the tolerance with each cast.
    /// </summary>
    public double FreeTime { get; private set; }

    /// <summary>The summoning casts since the creature's dragon last came.</summary>
    public int DragonCharge { get; set; }

    public double ReadyTime(Skill skill) => readyTimes.GetValueOrDefault(skill.Id);

    public void StartCooldown(Skill skill, double now) => readyTimes[skill.Id] = now + skill.Row.cd;

    public void CopyCooldowns(SkillState other)
    {
        foreach (var (id, time) in other.readyTimes) readyTimes[id] = time;
    }

    public void Begin(Cast cast)
    {
        Latest = cast;
        FreeTime = Math.Max(FreeTime, cast.Start) + cast.Motion.Key;
        QueueStrikes(cast);
    }

    /// <summary>Also for a companion's cast, which leaves its owner free to act.</summary>
    public void QueueStrikes(Cast cast) => pending.AddRange(cast.Motion.Strikes.Select(strike => (cast, strike)));

    public void Interrupt()
    {
        Latest = null;
        FreeTime = 0;
        pending.Clear();
    }

    /// <summary>Removes and returns a strike that is due by this time; null if there is none.</summary>
    public (Cast Cast, Strike Strike)? TakeDue(double time)
    {
        for (var i = 0; i < pending.Count; i++)
        {
            var next = pending[i];
            if (next.Cast.Start + next.Strike.Time > time) continue;
            pending.RemoveAt(i);
            return next;
        }
        return null;
    }
}
