using CusProtobuf;

namespace Vorn.Server;

/// <summary>An item on the ground, which only one role may pick up.</summary>
sealed class Drop(uint uid, Entity source, MapPoint landing, ItemStack stack, long owner) : Entity(uid, source.Map, landing)
{
    /// <summary>In seconds. A client that first sees the drop within the flight time shows it flying from its source.</summary>
    const double FlightTime = 0.5, Lifetime = 60;

    readonly double dropTime = source.Map.Now;
    readonly uint sourceUid = source.Uid;

    public ItemStack Stack => stack;

    /// <summary>A role id.</summary>
    public long Owner => owner;

    protected override ActorKind ActorKind => ActorKind.Item;

    public override void Tick()
    {
        if (Map.Now - dropTime >= Lifetime) Map.Remove(this);
    }

    protected override PActorPropSet Properties(Language language) => new()
    {
        itemProp = new PItemProp
        {
            itemId = stack.Kind,
            itemNum = stack.Count,
            droperUid = sourceUid,
            state = Map.Now - dropTime < FlightTime ? 1 : 0,
            dropOwners = { owner },
        },
    };
}
