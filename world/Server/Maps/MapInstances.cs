namespace Vorn.Server;

/// <summary>Creates the running maps. A realm shares each line of an outdoor map; a dungeon is new for each visit.</summary>
sealed class MapInstances(WorldFile world, TimeProvider time) : IDisposable
{
    readonly Dictionary<int, Ground> grounds = world.Maps.ToDictionary(map => map.Key, map => new Ground(map.Value.Navigation));
    readonly Dictionary<(int Realm, MapData Map, int Line), MapInstance> shared = [];

    /// <summary>Raised with a new, empty map.</summary>
    public event Action<MapInstance>? Created;

    public MapInstance Open(int realm, MapData map, int line)
    {
        if (shared.TryGetValue((realm, map, line), out var instance)) return instance;
        instance = new MapInstance(map, grounds[(int)map.Row.id], time) { Realm = realm, Line = line };
        Created?.Invoke(instance);
        if (map.IsOutdoor) shared.Add((realm, map, line), instance);
        return instance;
    }

    public void Dispose()
    {
        foreach (var ground in grounds.Values) ground.Dispose();
    }
}
