namespace Vorn.Server;

/// <summary>Keeps one monster or herb on its map: when it has been removed, a new one follows after a delay.</summary>
sealed class Spawner
{
    /// <summary>In seconds.</summary>
    public const float DefaultDelay = 10;

    readonly Func<Entity> create;
    readonly float delay;
    Entity entity;
    double? respawnTime;

    public Spawner(Func<Entity> create, float delay = DefaultDelay)
    {
        this.create = create;
        this.delay = delay;
        entity = Spawn();
    }

    public void Tick()
    {
        if (entity.IsOnMap) return;
        respawnTime ??= entity.Map.Now + delay;
        if (entity.Map.Now >= respawnTime)
        {
            entity = Spawn();
            respawnTime = null;
        }
    }

    Entity Spawn()
    {
        var created = create();
        created.Map.Add(created);
        return created;
    }
}
