using System.Numerics;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>An entity that walks and fights. Each change of its motion is posted to the clients that see it.</summary>
abstract class Creature(uint uid, MapInstance map, MapPoint start) : Entity(uid, map, start)
{
    /// <summary>The client plays skills at this attack speed's rate; without the property they never advance.</summary>
    const float NormalAttackSpeed = 10_000;

    /// <summary>The value for "no mount" and "no follower".</summary>
    const int None = -1;

    Route? route;

    /// <summary>The latest walk, as opposed to a rush or a dash.</summary>
    (Route? Route, Vector3 Goal) latestWalk;

    /// <summary>Stored as a loss, so that the health follows the maximum when the level changes.</summary>
    long wounds;

    /// <summary>Raised when the server has put the creature somewhere, rather than the creature walking there.</summary>
    public event Action? Displaced;

    public abstract CreatureKind Kind { get; }

    public abstract int Level { get; }

    /// <summary>In metres per second.</summary>
    public virtual float Speed => Kind.Speed;

    public virtual float Attack => Kind.Attack.At(Level);

    public long MaxHealth => (long)Kind.Life.At(Level);

    public long Health
    {
        get => IsDead ? 0 : MaxHealth - wounds;
        set
        {
            wounds = Math.Max(MaxHealth - value, 0);
            IsDead = value <= 0;
        }
    }

    public bool IsDead { get; private set; }

    /// <summary>False while the creature can neither move nor cast.</summary>
    public virtual bool CanAct => !IsDead && !Buffs.IsStunned;

    public virtual bool IsTargetable => IsOnMap && !IsDead;

    /// <summary>True while a monster that has given up a fight walks home; it dodges every blow.</summary>
    public bool IsEvading { get; set; }

    /// <summary>When the creature last dealt or took damage, on the map's clock.</summary>
    public double LastFightTime { get; set; } = double.NegativeInfinity;

    public SkillState Skills { get; } = new();

    public BuffSet Buffs { get; } = new();

    public Threats Threats { get; } = new();

    /// <summary>The outbox of the client that plays this creature, while that client is on the map.</summary>
    public virtual Outbox? Client => null;

    public IBrain? Brain { get; set; }

    public bool IsMoving => route != null;

    /// <summary>The corner that clients walk to. They walk straight, so a path is sent corner by corner.</summary>
    public Vector3 Destination { get; private set; }

    /// <summary>Walks the shortest path to the goal; stops if there is none.</summary>
    public void WalkTo(Vector3 goal) => Walk(Position, goal);

    /// <summary>Like <see cref="WalkTo"/>, from the position that the creature's client has reported.</summary>
    public void Walk(Vector3 from, Vector3 goal)
    {
        if (!Follow(from, goal, Speed)) return;
        latestWalk = (route, goal);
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
        route = null;
        Position = position;
        Show(new StopMoveRsp { uid = Uid, pos = position.ToMessage() });
    }

    public void TeleportTo(Vector3 position)
    {
        Halt();
        Displace(position);
        Show(new SetIdleRsp { uid = Uid, pos = position.ToMessage() });
    }

    /// <summary>Ends the walk and the cast. The caller notifies the clients.</summary>
    public void Halt()
    {
        route = null;
        Skills.Interrupt();
    }

    /// <summary>Sets the position. The caller notifies the clients.</summary>
    public void Displace(Vector3 position)
    {
        route = null;
        Position = position;
        Displaced?.Invoke();
    }

    /// <summary>Stands at the cast's origin, or starts its dash. The caller notifies the clients.</summary>
    public void Perform(Cast cast)
    {
        route = null;
        Position = cast.Origin;
        Yaw = cast.Facing.ToYaw();
        Skills.Begin(cast);
        if (cast.Skill.DashSpeed == 0) return;
        Destination = cast.PositionAt(float.PositiveInfinity, Map.Ground);
        route = new Route(cast.Origin, [Destination], cast.Skill.DashSpeed, Map.Now);
    }

    /// <summary>Posts an event to every client that shows the creature, its own included.</summary>
    public void Announce(Message message)
    {
        foreach (var outbox in Map.Watchers(this)) outbox.Post(message, this);
        Client?.Post(message, this);
    }

    /// <summary>Like <see cref="Announce"/>, for an event that ends whatever the creature was doing.</summary>
    public void AnnounceMotion(Message message)
    {
        foreach (var outbox in Map.Watchers(this)) outbox.PostInsteadOfMotion(this, message);
        Client?.Post(message, this);
    }

    /// <summary>Like <see cref="AnnounceMotion"/>, but ahead of all that waits about other entities.</summary>
    public void AnnounceDeath(SyncActorDieRsp message)
    {
        AnnounceMotion(message);
        foreach (var outbox in Map.Watchers(this)) outbox.Expedite(this);
        Client?.Expedite(this);
    }

    public override PActor Describe(Language language)
    {
        var actor = base.Describe(language);
        actor.buffInfo = new PFighterBuffInfo();
        actor.buffInfo.buffs.AddRange(Buffs.All.Select(static buff => buff.ToMessage()));
        return actor;
    }

    public override void Tick()
    {
        if (route != null) Advance(route);
        if (CanAct) Brain?.Think(this);
    }

    /// <summary>Continues a walk at the current <see cref="Speed"/>.</summary>
    protected void ChangePace()
    {
        if (route != null && route == latestWalk.Route) WalkTo(latestWalk.Goal);
    }

    protected override PActorPropSet Properties(Language language)
    {
        var fighter = CreatureStatus.Of(this).ToProperties();
        fighter.movespeed = Speed;
        fighter.atkspeed = NormalAttackSpeed;
        fighter.mountId = None;
        fighter.followerId = None;
        return new PActorPropSet { fighterProp = fighter };
    }

    void Show(Message motion)
    {
        // Any motion would raise the corpse.
        if (IsDead) return;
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
        route = new Route(from, [.. corners], pace, Map.Now);
        Position = from;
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
        // Clients find the way of a rush by themselves, and a walk would slow it down.
        if (walk != latestWalk.Route) return;
        foreach (var outbox in Map.Watchers(this)) outbox.PostWalk(this);
    }

    void HeadFor(Vector3 corner)
    {
        Destination = corner;
        if (Position.DistanceTo(corner) > 0) Yaw = (corner - Position).ToYaw();
    }
}
