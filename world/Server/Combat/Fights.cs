namespace Vorn.Server;

/// <summary>Composes the parts of combat, and runs their share of a map's tick.</summary>
sealed class Fights
{
    readonly Recovery recovery;

    public Fights(Routes routes, Travel travel, Movement movement, WorldFile world, Random random, Action<string> log)
    {
        Damage = new Damage(random);
        Buffs = new BuffEffects(world.Rules, Damage);
        Casting = new Casting(Damage, Buffs);
        recovery = new Recovery(routes, travel, Buffs);
        _ = new CastRequests(routes, travel, world, Casting, movement, log);
        _ = new Pvp(routes, travel, Damage);
    }

    public Damage Damage { get; }

    public BuffEffects Buffs { get; }

    public Casting Casting { get; }

    /// <summary>Call after the creatures have moved.</summary>
    public void Tick(MapInstance map)
    {
        foreach (var creature in map.Creatures.ToList())
        {
            Casting.Tick(creature);
            Buffs.Tick(creature);
            recovery.Tick(creature);
        }
    }
}
