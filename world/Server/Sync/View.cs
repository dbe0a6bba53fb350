using CusProtobuf;

namespace Vorn.Server;

/// <summary>The entities that one client knows: the nearest ones around its own character.</summary>
sealed class View(Entity centre, Outbox outbox, Language language)
{
    /// <summary>The gap between the two distances keeps an entity at the edge from entering and leaving in turns.</summary>
    const float EnterDistance = 22, LeaveDistance = 26;

    const int MaxEntities = 30;

    Entity[]? known;

    public Outbox Outbox => outbox;

    /// <summary>False while the client is loading the map.</summary>
    public bool IsOpen { get; set; }

    public bool Sees(Entity entity) => known != null && known.Contains(entity);

    /// <summary>Posts the entities that have left or entered the view since the last update.</summary>
    public void Update()
    {
        // A client that re-enters its map drops its stale actors on the first list, so that one is sent even if empty.
        if (known is null) outbox.Batch<EnterViewRsp>();
        Entity[] nearest = [.. centre.Map.Entities.Where(IsInRange).OrderBy(Rank).Take(MaxEntities)];
        foreach (var entity in (known ?? []).Except(nearest))
        {
            outbox.Batch<LeaveViewRsp>().uidList.Add(entity.Uid);
            outbox.DropMotion(entity);
        }
        foreach (var entity in nearest.Except(known ?? []))
        {
            outbox.Batch<EnterViewRsp>().actors.Add(entity.Describe(language));
            // The client doesn't read a new actor's destination.
            if (entity is Creature { IsMoving: true } walker) outbox.PostWalk(walker);
        }
        known = nearest;
    }

    bool IsInRange(Entity entity) => entity != centre && Rank(entity) <= EnterDistance;

    float Rank(Entity entity) => centre.Position.DistanceTo(entity.Position) - (Sees(entity) ? LeaveDistance - EnterDistance : 0);
}
