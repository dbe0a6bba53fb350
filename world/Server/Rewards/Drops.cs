using CusProtobuf;

namespace Vorn.Server;

/// <summary>Rolls what a monster drops, and moves drops into their owner's bag.</summary>
sealed class Drops
{
    /// <summary>The only error code that clients take as a failed pick-up.</summary>
    const int Refused = 101;

    /// <summary>In metres. A single item may be fetched by the player's pet, which roams that far.</summary>
    const float ListReach = 3, SingleReach = 12;

    /// <summary>In metres beyond the corpse's radius.</summary>
    const float ScatterDistance = 0.9f;

    readonly Bags bags;
    readonly Uids uids;
    readonly Random random;

    public Drops(Routes routes, Bags bags, Uids uids, Random random)
    {
        this.bags = bags;
        this.uids = uids;
        this.random = random;
        routes.On<PickUpReq>((player, message) => player.Send(new PickUpRsp
        {
            uid = message.uid,
            errCode = PickUp(player, [message.uid], SingleReach).Count > 0 ? 0 : Refused,
        }));
        routes.On<PickUpListReq>(PickUpList);
    }

    /// <summary>Spreads the drops evenly around the corpse, so that their labels don't cover each other.</summary>
    public void Scatter(Monster monster, Player owner)
    {
        var rolled = Array.FindAll(monster.Kind.Rule.Drops ?? [], drop => random.NextSingle() < drop.Chance);
        var firstYaw = random.Next(360);
        foreach (var (index, rule) in rolled.Index())
        {
            var offset = Vectors.FromYaw(firstYaw + (360f * index / rolled.Length)) * (monster.Kind.Radius + ScatterDistance);
            var landing = new MapPoint(0, monster.Map.Ground.Slide(monster.Position, monster.Position + offset), 0);
            monster.Map.Add(new Drop(uids.Next(), monster, landing, new ItemStack(rule.Item, rule.Count), owner.Role.Id));
        }
    }

    void PickUpList(Player player, PickUpListReq message)
    {
        var picked = PickUp(player, message.uids, ListReach);
        // Clients also list drops that are long gone, which is no failure.
        var isAnyLeft = player.Visit?.Map.Entities.Any(entity => message.uids.Contains(entity.Uid)) ?? false;
        var response = new PickUpListRsp { errCode = picked.Count == 0 && isAnyLeft ? Refused : 0 };
        response.uids.AddRange(picked.Select(static drop => drop.Uid));
        player.Send(response);
    }

    /// <returns>The drops that the player owns, can reach and has room for.</returns>
    List<Drop> PickUp(Player player, List<uint> wanted, float reach)
    {
        if (player.Visit is not { IsRunning: true, Character: { IsDead: false } character, Map: var map }) return [];
        var drops = map.Entities.OfType<Drop>().Where(drop => drop.Owner == player.Role.Id && wanted.Contains(drop.Uid) &&
            (map.Data.Row.quickPick == 1 || character.Position.DistanceTo(drop.Position) <= reach));
        var picked = bags.Give(player, drops, static drop => drop.Stack);
        picked.ForEach(map.Remove);
        return picked;
    }
}
