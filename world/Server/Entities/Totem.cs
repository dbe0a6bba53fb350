using CusProtobuf;

namespace Vorn.Server;

/// <summary>A totem that belongs to the characters who stand close to it.</summary>
sealed class Totem(uint uid, MapInstance map, MapPoint point) : Entity(uid, map, point)
{
    /// <summary>The point node at which a map has its totem.</summary>
    public const int PointId = 72;

    // Rows of the scripts' tables of gather points and of totems. The totem's row also gives the number of slots.
    const int CollectId = 2, TotemId = 1, Slots = 5;

    /// <summary>The cave's lion. The totem shows a player who has slain it when it wakes again.</summary>
    const int BossId = 1;

    const float Reach = 2.5f;

    Character[] holders = [];

    protected override ActorKind ActorKind => ActorKind.Collection;

    public override void Tick()
    {
        var near = Map.Entities.OfType<Character>()
            .Where(character => !character.IsDead && character.Position.DistanceTo(Position) <= Reach);
        Character[] current = [.. near.OrderByDescending(static character => character.HoldsTotem).Take(Slots)];
        foreach (var character in holders.Except(current)) character.SetHoldsTotem(false);
        foreach (var character in current.Except(holders)) character.SetHoldsTotem(true);
        var hasCountChanged = current.Length != holders.Length;
        holders = current;
        if (!hasCountChanged) return;
        var update = new PActorPropUpdate { uid = Uid, props = Properties(Language.English) };
        foreach (var outbox in Map.Watchers(this)) outbox.Batch<SyncActorPropRsp>().updateList.Add(update);
    }

    protected override PActorPropSet Properties(Language language) => new()
    {
        collectProp = new() { collectId = CollectId, totemId = TotemId, totemOccupantNum = holders.Length, bossId = BossId },
    };
}
