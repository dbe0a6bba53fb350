using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>One running copy of a map, with the entities on it and the clients that watch it.</summary>
sealed class MapInstance(MapData data, Ground ground, TimeProvider time)
{
    readonly List<Entity> entities = [];
    readonly List<View> views = [];
    readonly List<DupActiveNodeRsp> activeNodes = [];
    readonly List<int> finishedNodes = [];
    long ticks;

    /// <summary>Raised at the start of each tick, for the rules of this map such as its spawners.</summary>
    public event Action? Ticking;

    public int Id => (int)data.Row.id;

    public int Realm { get; init; }

    public MapData Data => data;

    /// <summary>See <see cref="Lines"/>.</summary>
    public int Line { get; init; } = Lines.First;

    public Ground Ground => ground;

    /// <summary>The server's monotonic clock, in seconds.</summary>
    public double Now => time.GetElapsedTime(0).TotalSeconds;

    public IReadOnlyList<Entity> Entities => entities;

    public IEnumerable<Creature> Creatures => entities.OfType<Creature>();

    /// <summary>True in one tick of each second.</summary>
    public bool IsFullSecond => ticks % (long)(TimeSpan.FromSeconds(1) / Simulation.TickInterval) == 0;

    /// <summary>Converts a time on the clock of <see cref="Now"/> to the Unix milliseconds that clients expect.</summary>
    public long ToServerTime(double seconds) =>
        time.GetUtcNow().ToUnixTimeMilliseconds() + (long)Math.Round((seconds - Now) * 1000);

    /// <summary>Does nothing if the entity is already here.</summary>
    public void Add(Entity entity)
    {
        if (!entity.IsOnMap) entities.Add(entity);
        entity.IsOnMap = true;
    }

    public void Remove(Entity entity)
    {
        entities.Remove(entity);
        entity.IsOnMap = false;
    }

    public void Add(View view) => views.Add(view);

    public void Remove(View view) => views.Remove(view);

    /// <summary>Returns the outboxes of the other clients that know the entity.</summary>
    public IEnumerable<Outbox> Watchers(Entity entity) => views.Where(view => view.Sees(entity)).Select(view => view.Outbox);

    /// <summary>Activates a node of the map, such as a wall, for all who are here or arrive before it is finished.</summary>
    public void ActivateNode(int id)
    {
        var message = new DupActiveNodeRsp { nodeId = id, timestamp = time.GetUtcNow().ToUnixTimeMilliseconds() };
        activeNodes.Add(message);
        finishedNodes.Remove(id);
        foreach (var view in views.Where(static view => view.IsOpen)) view.Outbox.Post(message);
    }

    public void FinishNode(int id)
    {
        if (activeNodes.RemoveAll(node => node.nodeId == id) > 0) finishedNodes.Add(id);
        foreach (var view in views.Where(static view => view.IsOpen)) view.Outbox.Post(new DupFinishNodeRsp { nodeId = id });
    }

    /// <summary>Call once the client has loaded the map: it drops node messages that arrive before the map's data.</summary>
    public void Open(View view)
    {
        view.IsOpen = true;
        foreach (var node in activeNodes) view.Outbox.Post(node);
        if (finishedNodes.Count == 0) return;
        // A client that lost its connection may still show a wall that has fallen.
        var finished = new UpdateAllRmActiveNodeRsp();
        finished.nodeId.AddRange(finishedNodes);
        view.Outbox.Post(finished);
    }

    public bool IsWallBetween(Vector3 from, Vector3 to) =>
        Array.Exists(data.Nodes.Walls, wall => activeNodes.Exists(node => node.nodeId == wall.Id) && wall.Blocks(from, to));

    public void Tick()
    {
        ticks++;
        Ticking?.Invoke();
        // A copy, because an entity may add or remove entities.
        foreach (var entity in entities.ToArray()) entity.Tick();
    }
}
