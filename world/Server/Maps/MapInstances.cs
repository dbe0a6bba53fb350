namespace Vorn.Server;

/// <summary>Creates the running maps. An outdoor map is shared by a realm; a dungeon is created anew for each visit.</summary>
sealed class MapInstances(WorldFile world, TimeProvider time) : IDisposable
{
    readonly Dictionary<int, Ground> grounds = world.Maps.ToDictionary(map => map.Key, map => new Ground(map.Value.Navigation));
    readonly Dictionary<(int Realm, MapData Map), MapInstance> shared = [];

    /// <summary>Raised with a new, empty map and its realm.</summary>
    public event Action<MapInstance, int>? Created;

    public MapInstance Open(int realm, MapData map)
    {
        if (shared.TryGetValue((realm, map), out var instance)) return instance;
        instance = new MapInstance(map, grounds[(int)map.Row.id], time);
        Created?.Invoke(instance, realm);
        if (map.IsOutdoor) shared.Add((realm, map), instance);
        return instance;
    }

    public void Dispose()
    {
        foreach (var ground in grounds.Values) ground.Dispose();
    }
}
