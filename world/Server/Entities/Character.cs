using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>A role on a map, played by a client or by the server.</summary>
abstract class Character(uint uid, MapInstance map, MapPoint start, Career career) : Creature(uid, map, start)
{
    /// <summary>Upwards, in metres per second. Clients keep the body in the air for a second.</summary>
    const uint KnockSpeed = 10;

    /// <summary>Enough for a red name by the table of PK rules.</summary>
    const int OutlawPkValue = 1000;

    /// <summary>In metres per second; the deer's run is made for it.</summary>
    const float RidingSpeed = 7;

    /// <summary>Seconds after a blow in which a character can't mount, so the mount stays away between two monsters.</summary>
    const double AlertTime = 3;

    double standUpTime;

    public abstract Role Role { get; }

    public override Career Kind => career;

    public override int Level => Role.Level;

    public override bool CanAct => base.CanAct && Map.Now >= standUpTime;

    public override float Speed => IsRiding ? RidingSpeed : base.Speed;

    /// <summary>Call <see cref="AnnounceLook"/> after changing it on a map.</summary>
    public Look Look { get; set; } = Look.Of(Outfit.Of((int)career.Row.id));

    public bool IsRiding { get; private set; }

    public bool CanMount => Look.CanRide && CanAct && Map.Data.Row.cantRide != 1 && Map.Now - LastFightTime >= AlertTime;

    public FightMode Mode { get; set; } = FightMode.Peace;

    public bool IsOutlaw { get; init; }

    public bool HoldsTotem { get; private set; }

    public MaliceList Victims { get; } = new();

    public MaliceList Aggressors { get; } = new();

    protected override ActorKind ActorKind => ActorKind.Player;

    /// <summary>The seconds for which a knock holds the character. A client holds it longer, until it has stood up.</summary>
    protected virtual double KnockTime => 1;

    public virtual string NameIn(Language language) => Role.Name;

    public void SetHoldsTotem(bool holds)
    {
        HoldsTotem = holds;
        var props = new PActorPropSet { fighterProp = new() { totemOccpuant = holds ? 1 : 0 } };
        Announce(new SyncActorPropRsp { updateList = { new PActorPropUpdate { uid = Uid, props = props } } });
    }

    public void SetRiding(bool isRiding)
    {
        if (isRiding == IsRiding) return;
        IsRiding = isRiding;
        ChangePace();
        AnnounceLook();
    }

    /// <summary>Sends the look, the mount and the speed to every client that shows the character, its own included.</summary>
    public void AnnounceLook()
    {
        var props = new PActorPropSet { fighterProp = new() { movespeed = Speed }, playerProp = new() };
        Look.Describe(props.fighterProp, props.playerProp, IsRiding);
        var update = new PActorPropUpdate { uid = Uid, props = props };
        foreach (var outbox in Map.Watchers(this)) Add(outbox);
        // Also while the client is loading the map; its outbox keeps the update until then.
        if (this is PlayerCharacter character) Add(character.Player.Outbox);

        // Replaces the look that waits there: a client would load the models of each.
        void Add(Outbox outbox)
        {
            var list = outbox.Batch<SyncActorPropRsp>().updateList;
            list.RemoveAll(waiting => waiting.uid == Uid && waiting.props?.playerProp?.avatar != null);
            list.Add(update);
        }
    }

    /// <summary>Throws the character into the air. Clients cover the horizontal distance at once, so keep it short.</summary>
    public void Knock(Vector3 direction, float distance)
    {
        var from = Position;
        Halt();
        Displace(Map.Ground.Slide(from, from + (direction * distance)));
        standUpTime = Map.Now + KnockTime;
        AnnounceMotion(new StartKnockRsp
        {
            uid = Uid,
            pos = from.ToMessage(),
            dir = direction.ToMessage(),
            knockSpeed = KnockSpeed,
            endPos = Position.ToMessage(),
        });
    }

    protected override PActorPropSet Properties(Language language)
    {
        var properties = base.Properties(language);
        if (HoldsTotem) properties.fighterProp!.totemOccpuant = 1;
        properties.playerProp = new PPlayerProp
        {
            playerId = Role.Id,
            nick = NameIn(language),
            level = Role.Level,
            roleType = Role.Career,
            sex = Role.Sex,
            serverId = Role.Realm,
            serverName = Realms.NameOf(Role.Realm).In(language),
            pkMode = (int)Mode,
            pkValue = IsOutlaw ? OutlawPkValue : 0,
        };
        Look.Describe(properties.fighterProp!, properties.playerProp, IsRiding);
        return properties;
    }
}
