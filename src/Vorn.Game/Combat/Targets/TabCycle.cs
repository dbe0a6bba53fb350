namespace Vorn.Core;

/// <summary>Chooses the next target for the tab key: class by class, skipping the actors visited in the last seconds.</summary>
sealed class TabCycle(ITargetWorld world, TargetRules rules, TargetSearch search)
{
    /// <summary>The most priority levels that one pass searches.</summary>
    const int maxWhileCount = 7;

    readonly List<TabTarget> tabTargetList = [];

    /// <summary>Returns the first living actor after <paramref name="previous"/>, without wrapping around.</summary>
    public static Actor? NextAfter(List<Actor> actors, Actor previous) =>
        actors.IndexOf(previous) is >= 0 and var index ? actors.Skip(index + 1).FirstOrDefault(ActorExtensions.IsAlive) : null;

    /// <summary>Returns the next target and marks it as visited; null if there is no other candidate.</summary>
    public Actor? Next(Actor player, Actor current, Actor? locked)
    {
        RemoveTimedOut();
        Visit(current);
        var candidates = FindUnvisited(player, current);
        if (candidates == null)
        {
            Clear();
            candidates = FindUnvisited(player, current);
        }
        if (candidates == null) return null;
        var next = locked == null ? null : NextAfter(candidates, locked);
        next ??= TargetSearch.Nearest(player, candidates, world.SeekRadius);
        if (next != null) Visit(next);
        return next;
    }

    public void Clear() => tabTargetList.Clear();

    public void RemoveTimedOut() => tabTargetList.RemoveAll(static entry => entry.IsTimeOut());

    public void Visit(Actor actor)
    {
        if (EntryOf(actor) is { } entry) entry.ResetTime();
        else tabTargetList.Add(new TabTarget(actor.GUID));
    }

    public List<Actor> RemoveVisited(List<Actor> actors)
    {
        actors.RemoveAll(actor => EntryOf(actor) != null);
        return actors;
    }

    TabTarget? EntryOf(Actor actor) => tabTargetList.Find(entry => entry.IsThis(actor.GUID));

    /// <summary>Returns the unvisited actors of the first class that has any; null if no class has.</summary>
    List<Actor>? FindUnvisited(Actor player, Actor current)
    {
        var level = 0;
        for (var i = 0; i < maxWhileCount && level < rules.BuiltInOrder.Length; i++)
        {
            var candidates = RemoveVisited(search.HighestPriority(out level, banLevel: level, player));
            candidates.RemoveAll(actor => actor == current);
            if (candidates.Count > 0) return candidates;
        }
        return null;
    }
}
