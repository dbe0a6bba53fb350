using System.Numerics;

namespace Vorn.Server;

/// <summary>How a bot spends its time.</summary>
enum BotBehaviour
{
    /// <summary>Walks between the landmarks.</summary>
    Traveller,

    /// <summary>Hunts the monsters that no player is fighting.</summary>
    Hunter,

    /// <summary>Has a red name, and attacks players who enter the camp.</summary>
    Bandit,
}

/// <summary>Puts together the brains of monsters and bots. Times are in seconds, ranges in metres.</summary>
sealed class BrainFactory(Casting casting, Random random)
{
    const double MonsterPause = 0.3, BotPause = 0.8;

    public IBrain ForMonster(Monster monster, Func<Vector3> pickGoal) => monster.Kind.Rule.Timid
        ? new Prey(new Wander(pickGoal, random), random)
        : new Predator(monster.Position, new Wander(pickGoal, random), new Pursuit(casting, MonsterPause));

    public IBrain ForBot(Bot bot, BotBehaviour behaviour, Func<Vector3> pickGoal)
    {
        var (idle, pursuit) = (new Wander(pickGoal, random), new Pursuit(casting, BotPause));
        return behaviour switch
        {
            BotBehaviour.Hunter => new Hunter(bot.Home, range: 9, rest: 12, IsUnclaimedMonster, idle, pursuit),
            BotBehaviour.Bandit =>
                new Hunter(bot.Home, range: 6, rest: 10, static other => other is PlayerCharacter, idle, pursuit),
            _ => idle,
        };
    }

    static bool IsUnclaimedMonster(Creature other) => other is Monster && !other.Threats.Attackers.Any();
}
