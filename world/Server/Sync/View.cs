using CusProtobuf;

namespace Vorn.Server;

/// <summary>The entities that one client knows: the nearest ones around its own character.</summary>
sealed class View(Creature center, Outbox outbox, Language language)
{
    /// <summary>The gap between the two distances keeps an entity at the edge from entering and leaving in turns.</summary>
    const float EnterDistance = 22, LeaveDistance = 26;

    const int MaxEntities = 30;

    /// <summary>The life and buffs of other creatures are sent only in every third update.</summary>
    const int StatusInterval = 3;

    readonly StatusSync status = new(outbox);
    Entity[]? known;
    long updates;

    public Outbox Outbox => outbox;

    /// <summary>False while the client is loading the map.</summary>
    public bool IsOpen { get; set; }

    public bool Sees(Entity entity) => known != null && known.Contains(entity);

    /// <summary>Posts the entities that have left or entered the view, and changes of life and buffs.</summary>
    public void Update()
    {
        if (known is null) status.Add(center);
        var others = UpdateEntities().OfType<Creature>();
        var isOthersTurn = ++updates % StatusInterval == 0;
        status.SendLife(center);
        status.SendBuffs(center);
        foreach (var other in others)
        {
            // A bar moves together with the player's own damage number.
            if (isOthersTurn || outbox.HasBatch<SyncActorDamageRsp>()) status.SendLife(other);
            if (isOthersTurn) status.SendBuffs(other);
        }
    }

    Entity[] UpdateEntities()
    {
        // A client that re-enters its map drops its stale actors on the first list, so that one is sent even if empty.
        if (known is null) outbox.Batch<EnterViewRsp>();
        Entity[] nearest = [.. center.Map.Entities.Where(IsInRange).OrderBy(Rank).Take(MaxEntities)];
        foreach (var entity in (known ?? []).Except(nearest))
        {
            outbox.Batch<LeaveViewRsp>().uidList.Add(entity.Uid);
            outbox.DropMotion(entity);
            if (entity is Creature creature) status.Remove(creature);
        }
        foreach (var entity in nearest.Except(known ?? []))
        {
            outbox.Batch<EnterViewRsp>().actors.Add(entity.Describe(language));
            if (entity is Creature creature) status.Add(creature);
            // The client doesn't read a new actor's destination.
            if (entity is Creature { IsMoving: true } walker) outbox.PostWalk(walker);
        }
        return known = nearest;
    }

    /// <summary>A corpse doesn't enter the view, because clients would show it standing.</summary>
    bool IsInRange(Entity entity) =>
        entity != center && Rank(entity) <= EnterDistance && (entity is not Creature { IsDead: true } || Sees(entity));

    float Rank(Entity entity) => center.Position.DistanceTo(entity.Position) - (Sees(entity) ? LeaveDistance - EnterDistance : 0);
}
