using System.Numerics;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>Decides what a creature that no client controls does next. Called once per tick.</summary>
interface IBrain
{
    void Think(Creature self);
}

/// <summary>An entity that walks and has health. Each change of its motion is posted to the clients that see it.</summary>
abstract class Creature(uint uid, MapInstance map, MapPoint start, float speed, ulong maxHealth) : Entity(uid, map, start)
{
    /// <summary>The client plays skills at this attack speed's rate; without the property they never advance.</summary>
    const float NormalAttackSpeed = 10_000;

    /// <summary>The value for "not stunned", "no mount" and "no follower".</summary>
    const int None = -1;

    Route? route;

    /// <summary>In metres per second.</summary>
    public float Speed => speed;

    public ulong MaxHealth { get; } = maxHealth;

    public ulong Health { get; set; } = maxHealth;

    public IBrain? Brain { get; set; }

    public bool IsMoving => route != null;

    /// <summary>The corner that clients walk to. They walk straight, so a path is sent corner by corner.</summary>
    public Vector3 Destination { get; private set; }

    /// <summary>Walks the shortest path to the goal; stops if there is none.</summary>
    public void WalkTo(Vector3 goal) => Walk(Position, goal);

    /// <summary>Like <see cref="WalkTo"/>, from the position that the creature's client has reported.</summary>
    public void Walk(Vector3 from, Vector3 goal)
    {
        if (!Follow(from, goal, speed)) return;
        foreach (var outbox in Map.Watchers(this)) outbox.PostWalk(this);
    }

    public void Rush(Vector3 from, Vector3 goal, float rushSpeed)
    {
        if (Follow(from, goal, rushSpeed))
            Show(new SyncRushRsp { uid = Uid, pos = from.ToMessage(), des = goal.ToMessage(), speed = rushSpeed });
    }

    /// <summary>Clients that show the creature elsewhere walk it to the position.</summary>
    public void StopAt(Vector3 position)
    {
        (route, Position) = (null, position);
        Show(new StopMoveRsp { uid = Uid, pos = position.ToMessage() });
    }

    public void TeleportTo(Vector3 position)
    {
        (route, Position) = (null, position);
        Show(new SetIdleRsp { uid = Uid, pos = position.ToMessage() });
    }

    public override void Tick()
    {
        if (route != null) Advance(route);
        Brain?.Think(this);
    }

    protected override PActorPropSet Properties(Language language) => new()
    {
        fighterProp = new PFighterProp
        {
            hp = Health,
            hpmax = MaxHealth,
            movespeed = speed,
            atkspeed = NormalAttackSpeed,
            dizzy = None,
            mountId = None,
            followerId = None,
        },
    };

    void Show(Message motion)
    {
        foreach (var outbox in Map.Watchers(this)) outbox.PostMotion(this, motion);
    }

    bool Follow(Vector3 from, Vector3 goal, float pace)
    {
        var corners = Map.Ground.FindPath(from, goal);
        if (corners.IsEmpty)
        {
            StopAt(from);
            return false;
        }
        (route, Position) = (new Route(from, [.. corners], pace, Map.Now), from);
        HeadFor(route.CornerAt(Map.Now));
        return true;
    }

    void Advance(Route walk)
    {
        var position = walk.At(Map.Now).Position;
        Position = Map.Ground.Nearest(position) ?? position;
        // Clients stop by themselves on arrival.
        if (walk.HasEnded(Map.Now)) route = null;
        // The next corner is announced up to a tick early; a client that waited for it would break its stride.
        var corner = walk.CornerAt(Map.Now + Simulation.TickInterval.TotalSeconds);
        if (corner.Equals(Destination)) return;
        HeadFor(corner);
        foreach (var outbox in Map.Watchers(this)) outbox.PostWalk(this);
    }

    void HeadFor(Vector3 corner)
    {
        Destination = corner;
        var way = corner - Position;
        if (Position.DistanceTo(corner) > 0) Yaw = float.RadiansToDegrees(MathF.Atan2(way.X, way.Z));
    }
}
