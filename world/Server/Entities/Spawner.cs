namespace Vorn.Server;

/// <summary>Keeps one monster of a spawn on its map: when it has been removed, a new one follows after a delay.</summary>
sealed class Spawner
{
    const double RespawnDelay = 10;

    readonly Func<Monster> create;
    Monster monster;
    double? respawnTime;

    public Spawner(Func<Monster> create)
    {
        this.create = create;
        monster = Spawn();
    }

    public void Tick()
    {
        var map = monster.Map;
        if (map.Entities.Contains(monster)) return;
        respawnTime ??= map.Now + RespawnDelay;
        if (map.Now >= respawnTime) (monster, respawnTime) = (Spawn(), null);
    }

    Monster Spawn()
    {
        var created = create();
        created.Map.Add(created);
        return created;
    }
}
