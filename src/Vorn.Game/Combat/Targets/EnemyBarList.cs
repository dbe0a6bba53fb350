namespace Vorn.Core;

/// <summary>Tracks which enemies show a life bar, and reports the changes of each update.</summary>
sealed class EnemyBarList(ITargetWorld world)
{
    /// <summary>Seconds that a monster's bar stays after its life has changed.</summary>
    const float ShowTime = 5;

    readonly List<Actor> findEnemyTargets = [], inShowTargets = [];

    /// <summary>The actors that got a bar in the last update.</summary>
    public List<Actor> Shown { get; } = [];

    /// <summary>The actors that lost their bar in the last update.</summary>
    public List<Actor> Hidden { get; } = [];

    public void ClearChanges()
    {
        findEnemyTargets.Clear();
        Shown.Clear();
        Hidden.Clear();
    }

    /// <param name="displayTarget">Always has a bar, whatever its kind.</param>
    /// <param name="realTime">Seconds since start-up.</param>
    public void Update(Actor player, List<Actor> candidates, Actor? displayTarget, float realTime)
    {
        ClearChanges();
        foreach (var actor in candidates)
        {
            var data = actor.ActData;
            if (data.ActorType != EActorType.Monster || actor.IsBoss() || !actor.IsEntityCreated) continue;
            var wasHit = (data.GetIsHitState || actor == displayTarget) && realTime - data.lastHitTime < ShowTime;
            if (wasHit && player.GroundDistanceTo(actor) < world.SeekRadius) findEnemyTargets.Add(actor);
        }
        if (displayTarget != null && !findEnemyTargets.Contains(displayTarget)) findEnemyTargets.Add(displayTarget);
        FindChanges();
    }

    void FindChanges()
    {
        foreach (var actor in findEnemyTargets)
        {
            if (inShowTargets.Contains(actor)) continue;
            Shown.Add(actor);
            inShowTargets.Add(actor);
        }
        for (var i = inShowTargets.Count - 1; i >= 0; i--)
        {
            if (findEnemyTargets.Contains(inShowTargets[i])) continue;
            Hidden.Add(inShowTargets[i]);
            inShowTargets.RemoveAt(i);
        }
    }
}
