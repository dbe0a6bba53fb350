using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>The client's EActorType values for the actors that the server creates.</summary>
enum ActorKind
{
    Player = 1,
    Monster = 3,
    Item = 7,
    Snare = 13,
    Collection = 14,
}

/// <summary>Anything on a map that clients see as an actor. An entity never changes its map.</summary>
abstract class Entity(uint uid, MapInstance map, MapPoint start)
{
    public uint Uid => uid;

    public MapInstance Map => map;

    /// <summary>Always on the navigation mesh: the client keeps running towards a position that is not.</summary>
    public Vector3 Position { get; protected set; } = map.Ground.Nearest(start.Position) ?? start.Position;

    /// <summary>In degrees, 0 for north.</summary>
    public float Yaw { get; protected set; } = start.FaceAngle;

    /// <summary>The horizontal unit vector of <see cref="Yaw"/>.</summary>
    public Vector3 Facing => Vectors.FromYaw(Yaw);

    /// <summary>Set by the map.</summary>
    public bool IsOnMap { get; set; }

    protected abstract ActorKind ActorKind { get; }

    /// <summary>Returns the entity's complete state, for a client that doesn't know it yet.</summary>
    public virtual PActor Describe(Language language) => new()
    {
        uid = uid,
        actorType = (int)ActorKind,
        pos = Position.ToMessage(),
        des = Position.ToMessage(),
        // Unlike a cast's direction, this one is the actor's right-hand side: clients subtract 90 degrees.
        dir = Vectors.FromYaw(Yaw + 90).ToMessage(),
        props = Properties(language),
    };

    public virtual void Tick() { }

    protected abstract PActorPropSet Properties(Language language);
}
