using System.Numerics;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>
/// Paces the messages to one client. On a map the client handles four messages per frame, which is 60 per second at 15 frames;
/// anything more would queue up there and show the world ever later. Motions that exceed the budget wait here instead, where a
/// newer motion replaces an older one.
/// </summary>
sealed class Outbox(Action<Message> send)
{
    public const int MessagesPerTick = 4, Burst = 8;

    /// <summary>This many events go out in a tick even if the lists have used up the budget, so that none pile up.</summary>
    const int MinEventsPerTick = 3;

    /// <summary>The list messages in sending order: an actor must be known before it is hurt, changed or buffed.</summary>
    static readonly Type[] batchOrder =
    [
        typeof(LeaveViewRsp), typeof(EnterViewRsp), typeof(SyncActorDamageRsp), typeof(SyncActorPropRsp),
        typeof(SyncAddBuffRsp), typeof(SyncUpdateBuffRsp), typeof(SyncDelBuffRsp), typeof(SkillCdRsp),
    ];

    readonly Message?[] batches = new Message?[batchOrder.Length];
    readonly List<Event> events = [];
    readonly List<Message> urgent = [];
    readonly Dictionary<Entity, Motion> motions = [];
    int budget = Burst;
    long flushes;

    /// <summary>Sends at once, as responses need; the message counts against the budget of the following ticks.</summary>
    public void Send(Message message)
    {
        budget = Math.Max(budget - 1, -Burst);
        send(message);
    }

    /// <summary>Returns this tick's list message of the type, for the caller to add entries to.</summary>
    public T Batch<T>() where T : Message, new() => (T)(batches[Array.IndexOf(batchOrder, typeof(T))] ??= new T());

    public bool HasBatch<T>() where T : Message => batches[Array.IndexOf(batchOrder, typeof(T))] != null;

    /// <summary>
    /// Queues a message about the map that no newer one replaces. It follows the lists, since a hit cancels earlier commands.
    /// </summary>
    /// <param name="subject">The entity that the message is about. Its events always keep their order.</param>
    public void Post(Message message, Entity? subject = null) => events.Add(new Event(message, subject));

    /// <summary>Lets an entity's waiting events overtake all others, and sends them in this tick whatever the budget.</summary>
    public void Expedite(Entity subject)
    {
        urgent.AddRange(events.Where(waiting => waiting.Subject == subject).Select(static waiting => waiting.Message));
        events.RemoveAll(waiting => waiting.Subject == subject);
    }

    /// <summary>Queues what an entity does now, in place of its waiting motion.</summary>
    public void PostMotion(Entity entity, Message message) => Replace(entity, () => message);

    /// <summary>Queues a walk. The message is created when it is sent, from the creature's position at that time.</summary>
    public void PostWalk(Creature creature) => Replace(creature, () => DescribeWalk(creature));

    /// <summary>Queues a cast. If it is over by the time it could be sent, only the caster's position is sent.</summary>
    public void PostCast(Creature caster, Message cast, double endTime) =>
        Replace(caster, () => caster.Map.Now < endTime ? cast : DescribeWalk(caster));

    /// <summary>Queues an event that the entity's waiting motion must not follow, such as its death.</summary>
    public void PostInsteadOfMotion(Entity entity, Message message)
    {
        DropMotion(entity);
        Post(message, entity);
    }

    public void DropMotion(Entity entity) => motions.Remove(entity);

    /// <summary>Drops all that waits, for a client that starts over on a map.</summary>
    public void Clear()
    {
        Array.Clear(batches);
        events.Clear();
        urgent.Clear();
        motions.Clear();
    }

    /// <summary>Called once per tick. Sends the lists, then as many events and motions as the budget allows.</summary>
    /// <param name="viewer">Motions near this position go first.</param>
    public void Flush(Vector3 viewer)
    {
        flushes++;
        budget = Math.Min(budget + MessagesPerTick, Burst);
        foreach (var batch in batches.OfType<Message>()) Send(batch);
        Array.Clear(batches);
        urgent.ForEach(Send);
        var count = Math.Clamp(Math.Max(budget, MinEventsPerTick - urgent.Count), 0, events.Count);
        for (var i = 0; i < count; i++) Send(events[i].Message);
        events.RemoveRange(0, count);
        urgent.Clear();
        while (budget > 0 && motions.Count > 0)
        {
            // Each tick of waiting counts as a metre nearer, so that a busy crowd can't starve a distant actor.
            var (entity, motion) = motions.MinBy(next => viewer.DistanceTo(next.Key.Position) - (flushes - next.Value.Since));
            motions.Remove(entity);
            Send(motion.Create());
        }
    }

    static Message DescribeWalk(Creature creature) => creature.IsMoving
        ? new StartMoveRsp { uid = creature.Uid, pos = creature.Position.ToMessage(), des = creature.Destination.ToMessage() }
        : new StopMoveRsp { uid = creature.Uid, pos = creature.Position.ToMessage() };

    void Replace(Entity entity, Func<Message> create) =>
        motions[entity] = new Motion(create, motions.TryGetValue(entity, out var waiting) ? waiting.Since : flushes);

    public readonly record struct Event(Message Message, Entity? Subject);

    readonly record struct Motion(Func<Message> Create, long Since);
}
