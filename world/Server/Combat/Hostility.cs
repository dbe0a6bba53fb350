namespace Vorn.Server;

/// <summary>Which other characters a character's skills hit. The values are those of the client's EAttackPolicy.</summary>
enum FightMode
{
    /// <summary>Only those who have attacked first.</summary>
    Peace = 1,

    /// <summary>Also those with a red name.</summary>
    Force = 2,
    All = 3,
}

/// <summary>Decides who may hurt whom.</summary>
static class Hostility
{
    /// <summary>Characters below this level neither hurt other characters nor are hurt by them.</summary>
    public const int PvpLevel = 3;

    public static bool CanHarm(Creature attacker, Creature target) =>
        attacker != target && attacker.IsOnMap && target.IsTargetable && AreEnemies(attacker, target) &&
        !IsSheltered(attacker) && !IsSheltered(target);

    static bool IsSheltered(Creature creature) => creature is Character && creature.Map.Data.Nodes.IsSafe(creature.Position);

    static bool AreEnemies(Creature attacker, Creature target)
    {
        if (attacker is not Character first || target is not Character second)
            return attacker is Character || target is Character;
        if (first.Level < PvpLevel || second.Level < PvpLevel) return false;
        return first.Mode == FightMode.All || (first.Mode == FightMode.Force && second.IsOutlaw) ||
            first.Aggressors.Contains(second);
    }
}
