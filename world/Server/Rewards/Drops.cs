using System.Numerics;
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

    /// <summary>In metres between two drops: about the width of a label.</summary>
    const float Spacing = 1.3f;

    const int Rings = 2, PositionsPerRing = 12;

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

    /// <summary>Spreads the drops around the corpse, so that their labels cover neither each other nor earlier drops.</summary>
    public void Scatter(Monster monster, Player owner)
    {
        var rolled = Array.FindAll(monster.Kind.Rule.Drops ?? [], drop => random.NextSingle() < drop.Chance);
        var firstYaw = random.Next(360);
        foreach (var (index, rule) in rolled.Index())
        {
            var landing = new MapPoint(0, FindLanding(monster, firstYaw + (360f * index / rolled.Length)), 0);
            monster.Map.Add(new Drop(uids.Next(), monster, landing, new ItemStack(rule.Item, rule.Count), owner.Role.Id));
        }
    }

    /// <summary>Returns the first free position on rings around the corpse, or else the least crowded.</summary>
    static Vector3 FindLanding(Monster monster, float yaw)
    {
        var others = monster.Map.Entities.OfType<Drop>().ToList();
        return Enumerable.Range(0, Rings * PositionsPerRing).Select(Candidate).MaxBy(Clearance);

        Vector3 Candidate(int index)
        {
            var radius = monster.Kind.Radius + ScatterDistance + (index / PositionsPerRing * Spacing);
            var offset = Vectors.FromYaw(yaw + (360f * index / PositionsPerRing)) * radius;
            return monster.Map.Ground.Slide(monster.Position, monster.Position + offset);
        }

        float Clearance(Vector3 position) => others.Select(drop => drop.Position.DistanceTo(position)).Append(Spacing).Min();
    }

    void PickUpList(Player player, PickUpListReq message)
    {
        // A set, because a client can send thousands.
        var wanted = message.uids.ToHashSet();
        var picked = PickUp(player, wanted, ListReach);
        // Clients also list drops that are long gone, which is no failure.
        var isAnyLeft = player.Visit?.Map.Entities.Any(entity => wanted.Contains(entity.Uid)) ?? false;
        var response = new PickUpListRsp { errCode = picked.Count == 0 && isAnyLeft ? Refused : 0 };
        response.uids.AddRange(picked.Select(static drop => drop.Uid));
        player.Send(response);
    }

    /// <returns>The drops that the player owns, can reach and has room for.</returns>
    List<Drop> PickUp(Player player, HashSet<uint> wanted, float reach)
    {
        if (player.Visit is not { IsRunning: true, Character: { IsDead: false } character, Map: var map }) return [];
        var drops = map.Entities.OfType<Drop>().Where(drop => drop.Owner == player.Role.Id && wanted.Contains(drop.Uid) &&
            (map.Data.Row.quickPick == 1 || character.Position.DistanceTo(drop.Position) <= reach));
        var picked = bags.Give(player, drops, static drop => drop.Stack);
        picked.ForEach(map.Remove);
        return picked;
    }
}
