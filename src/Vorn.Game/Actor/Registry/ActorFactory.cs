using System.Numerics;
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The steps that create and register an actor. A uid that is already registered only loses its unused mark.</summary>
sealed class ActorFactory(ActorCollection actors, ModelQueue models, ActorLifetime lifetime)
{
    /// <param name="makeRecord">Called only for a new uid, because a record posts messages while it is built.</param>
    /// <param name="urgent">The model goes to the head of the queue.</param>
    public Actor Create(uint uid, Vector3 pos, float yaw, Func<ActorData> makeRecord, bool urgent = false)
    {
        if (Reuse(uid) is { } known) return known;
        var actor = Register(new Actor(uid), makeRecord(), pos, yaw);
        models.Request(actor, urgent);
        return actor;
    }

    public Actor CreateItem(uint uid, PActorPropSet? props, Vector3 pos, float yaw)
    {
        if (Reuse(uid) is { } known) return known;
        var record = new OnLineItemData(uid, props);
        var item = Register(new Actor(uid), record, pos, yaw);
        models.Request(item, urgent: true);
        PickItemListControl.Instance.AddCanPickItem(uid, record);
        return item;
    }

    // A player is registered before its record is filled, so that the handlers of the record's messages find it.

    public Actor CreateLocalPlayer(uint uid, PActorPropSet? props, Vector3 pos, float yaw, bool isFirstRecharge)
    {
        if (Reuse(uid) is { } known) return known;
        var now = App.Current.Clock.Time;
        var player = new Actor(uid)
        {
            IsUnderPlayControl = true,
            LastMoveTime = now,
            LastCastSkillTime = now,
            NeedPostIdleLongTimeCommand = true,
            IsFirstRecharge = isFirstRecharge,
        };
        UserDataManager.Instance.playeruid = uid;
        return RegisterPlayer(player, props, pos, yaw);
    }

    public Actor CreateOtherPlayer(uint uid, PActorPropSet? props, Vector3 pos, float yaw) =>
        Reuse(uid) ?? RegisterPlayer(new Actor(uid), props, pos, yaw);

    public Actor CreateLoginActor(uint uid, PPlayerProp? props, Vector3 pos, float yaw, int flowLightId)
    {
        if (Reuse(uid) is { } known) return known;
        var record = new OnLineLoginActorData(uid);
        var actor = Register(new Actor(uid), record, pos, yaw);
        record.Init(props);
        models.Request(actor, urgent: false);
        record.DressFlowLightId = flowLightId;
        return actor;
    }

    /// <summary>Kinds that neither find paths nor carry buffs or decorations are not "full" actors.</summary>
    static bool IsFull(EActorType type) => type is not (EActorType.Mount or EActorType.Wing or EActorType.Snare
        or EActorType.SceneAI or EActorType.Story or EActorType.CountDown);

    Actor? Reuse(uint uid)
    {
        var known = actors[uid];
        lifetime.Keep(known);
        return known;
    }

    Actor RegisterPlayer(Actor player, PActorPropSet? props, Vector3 pos, float yaw)
    {
        var record = new OnLinePlayerData(player.GUID);
        Register(player, record, pos, yaw);
        record.Init(props);
        models.Request(player, urgent: player.IsUnderPlayControl);
        return player;
    }

    Actor Register(Actor actor, ActorData record, Vector3 pos, float yaw)
    {
        actor.OnActorCreate(IsFull(record.ActorType));
        actor.ActData = record;
        actor.Pos = pos;
        actor.Rotation = Rotation.FromYaw(yaw);
        actors.AddActor(actor);
        return actor;
    }
}
