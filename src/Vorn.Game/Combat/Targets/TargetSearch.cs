using static Vorn.Core.BattleTargetManager;

namespace Vorn.Core;

/// <summary>
/// Finds candidates around the player. Nothing here allocates: returned lists are reused, so read them before the next search.
/// </summary>
sealed class TargetSearch(ITargetWorld world, TargetRules rules, MaliceLists malice)
{
    readonly List<Actor> pool = new(16), found = [];

    /// <summary>A priority order from the scripts that replaces the policy's own; never empty.</summary>
    public ETargetType[]? AttackOrder { get; set; }

    /// <summary>Returns the living actors within the seek radius.</summary>
    public List<Actor> Pool()
    {
        pool.Clear();
        foreach (var actor in world.Actors)
        {
            if (world.IsSelectable(actor)) pool.Add(actor);
        }
        return pool;
    }

    /// <summary>Returns the nearest actor on the ground plane, strictly within the radius. The first of equals wins.</summary>
    public static Actor? Nearest(Actor origin, List<Actor> actors, float radius)
    {
        Actor? nearest = null;
        foreach (var actor in actors)
        {
            var distance = origin.GroundDistanceTo(actor);
            if (distance < radius)
            {
                nearest = actor;
                radius = distance;
            }
        }
        return nearest;
    }

    public static List<Actor> FillWithKind(EActorType kind, List<Actor> actors, List<Actor> output)
    {
        output.Clear();
        foreach (var actor in actors)
        {
            if (actor.ActData.ActorType == kind) output.Add(actor);
        }
        return output;
    }

    public List<Actor> FillWithClass(ETargetType type, Actor reference, List<Actor> actors, List<Actor> output)
    {
        output.Clear();
        return AppendClass(type, reference, actors, output);
    }

    public List<Actor> AppendClass(ETargetType type, Actor reference, List<Actor> actors, List<Actor> output)
    {
        if (world.Player == null) return output;
        foreach (var actor in actors)
        {
            if (rules.IsInClass(type, actor, reference)) output.Add(actor);
        }
        return output;
    }

    /// <summary>Returns the actors of the pool that the player sees in this class.</summary>
    public List<Actor> OfClass(ETargetType type, Actor player) => FillWithClass(type, player, Pool(), found);

    public List<Actor> HighestPriority(Actor player) => HighestPriority(out _, banLevel: 0, player);

    /// <summary>Returns the first class after <paramref name="banLevel"/> that has candidates, else the last class.</summary>
    /// <param name="level">Receives the position of that class in the order, from 1; 0 without a policy.</param>
    public List<Actor> HighestPriority(out int level, int banLevel, Actor reference)
    {
        found.Clear();
        level = 0;
        var builtIn = rules.BuiltInOrder;
        if (builtIn.IsEmpty) return found;
        level = AttackOrder != null
            ? Walk(AttackOrder, Pool(), banLevel, reference)
            : Math.Min(Walk(builtIn, Pool(), banLevel, reference), builtIn.Length);
        var offersMalice = rules.StrikesBack && (AttackOrder == null || rules.Policy == EAttackPolicy.peace);
        if (offersMalice && reference == world.Player && malice.GetTarget() is { } aggressor) found.Add(aggressor);
        return found;
    }

    /// <summary>Searches the given actors in the scripts' order.</summary>
    public List<Actor> ByAttackOrder(out int level, List<Actor> actors, int banLevel, Actor reference)
    {
        found.Clear();
        level = Walk(AttackOrder, actors, banLevel, reference);
        return found;
    }

    /// <summary>Returns the actors among which a fixed-target mode chooses its temporary target.</summary>
    public List<Actor> Candidates(EFixedTargetType mode, Actor player) => (mode, rules.Policy) switch
    {
        (EFixedTargetType.monster, _) => AppendClass(ETargetType.Monster, player, pool, OfClass(ETargetType.Boss, player)),
        (EFixedTargetType.player, EAttackPolicy.force) => OfClass(ETargetType.DifGuildAndTeam, player),
        (EFixedTargetType.player, EAttackPolicy.all) => FillWithKind(EActorType.OnLinePlayer, Pool(), found),
        _ => HighestPriority(player),
    };

    /// <summary>Returns the number of candidates that the interface reports for a fixed-target mode.</summary>
    public int Count(EFixedTargetType mode, Actor player) => mode switch
    {
        EFixedTargetType.none => HighestPriority(player).Count,
        EFixedTargetType.player => OfClass(ETargetType.DifGuildAndTeam, player).Count,
        EFixedTargetType.monster => OfClass(ETargetType.Boss, player).Count is > 0 and var bosses
            ? bosses
            : OfClass(ETargetType.Monster, player).Count,
        _ => 0,
    };

    /// <summary>Leaves the class in <see cref="found"/> and returns its level; one past the end if none was taken.</summary>
    int Walk(ReadOnlySpan<ETargetType> order, List<Actor> actors, int banLevel, Actor reference)
    {
        for (var level = 1; level <= order.Length; level++)
        {
            var type = order[level - 1];
            // A skipped level tests the result of the level before it again.
            if (type != ETargetType.RedName || rules.CanSelectRedName) FillWithClass(type, reference, actors, found);
            if (found.Count > 0 && level > banLevel) return level;
        }
        return order.Length + 1;
    }
}
