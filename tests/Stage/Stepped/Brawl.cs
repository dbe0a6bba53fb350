/*
 * Start only sets the scene: it subscribes handlers to the map's ticks and to dealt damage, gives
 * the bots new brains, and returns. The fight then runs from those as the simulation advances.
 */
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>A fight around a player that never ends: all bots of the map join in, boars respawn, and no character dies.</summary>
static class Brawl
{
    const uint Boar = 10002;

    /// <summary>In metres.</summary>
    const float Radius = 5;

    public static void Start(WorldStage stage, string player, int boars)
    {
        // The fixed seed makes the random draws repeat from run to run.
        var (simulation, random) = (stage.Simulation, new Random(1));
        var character = stage.Character(player);
        var (map, centre) = (character.Map, character.Position);
        var spawn = new Spawn(0, centre, Radius, boars, Boar, 0);
        for (var i = 0; i < boars; i++)
            map.Ticking += new Spawner(() => simulation.Population.SpawnMonster(map, spawn), delay: 0).Tick;
        foreach (var bot in map.Creatures.OfType<Bot>())
        {
            bot.TeleportTo(map.Ground.RandomPoint(centre, Radius, random));
            var (idle, pursuit) = (new Wander(() => centre, random), new Pursuit(simulation.Fights.Casting, 0));
            // The filter accepts only monsters, so bots don't hunt each other or the player.
            bot.Brain = new Hunter(centre, 2 * Radius, rest: 0, static other => other is Monster, idle, pursuit);
        }
        simulation.Fights.Damage.Dealt += static (_, target, _) =>
        {
            // With a maximum of 100, a character left at 49 goes back to 100, while one at 50
            // stays. Boars get no refill.
            if (target is Character && target.Health < target.MaxHealth / 2) target.Health = target.MaxHealth;
        };
    }
}
