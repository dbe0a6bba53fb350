using System.Numerics;

namespace Vorn.Server;

/// <summary>How a bot spends its time.</summary>
enum BotBehaviour
{
    /// <summary>Walks between the landmarks.</summary>
    Traveller,

    /// <summary>Hunts the monsters that no player is fighting, while a player is there to see it.</summary>
    Hunter,

    /// <summary>Has a red name, and attacks players who come to its corner.</summary>
    Bandit,
}

/// <summary>Puts together the brains of monsters and bots. Times are in seconds, ranges in metres.</summary>
sealed class BrainFactory(Casting casting, Random random)
{
    const double MonsterPause = 0.3, BotPause = 0.8;

    /// <summary>
    /// From a player to a hunt in sight. Clients play the sounds of skills at full volume, however far away they are cast, so a
    /// new player would hear the blows in the meadow and see nobody.
    /// </summary>
    const float SightRange = 8;

    public IBrain ForMonster(Monster monster, Func<Vector3> pickGoal) => monster.Kind.Rule.Timid
        ? new Prey(new Wander(pickGoal, random), random)
        : new Predator(monster.Position, new Wander(pickGoal, random), new Pursuit(casting, MonsterPause));

    public IBrain ForBot(Bot bot, BotBehaviour behaviour, Func<Vector3> pickGoal)
    {
        var (idle, pursuit) = (new Wander(pickGoal, random), new Pursuit(casting, BotPause));
        return behaviour switch
        {
            BotBehaviour.Hunter => new Hunter(bot.Home, range: 9, rest: 12, IsQuarry, idle, pursuit),
            BotBehaviour.Bandit =>
                new Hunter(bot.Home, range: 6, rest: 10, static other => other is PlayerCharacter, idle, pursuit),
            _ => idle,
        };
    }

    static bool IsQuarry(Creature other) => other is Monster && !other.Threats.Attackers.Any() && other.Map.Creatures
        .Any(player => player is PlayerCharacter && player.Position.DistanceTo(other.Position) <= SightRange);
}
