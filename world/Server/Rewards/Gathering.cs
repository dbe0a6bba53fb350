/*
 * Checks both ends of a gathering that the client times. A start request stores the herb and the
 * map's time in the player's visit; a finish request succeeds only for that same herb, still in
 * reach, once the minimum time has passed. Starting doesn't reserve a herb, so several players can
 * work on one until the first accepted finish removes it from the map.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Lets players gather herbs. The client times the work; the first player to finish gets the herb.</summary>
sealed class Gathering
{
    /// <summary>In metres, at the start and at the end.</summary>
    const float Reach = 4;

    /// <summary>In seconds; less than clients take, to allow for delays.</summary>
    const double MinTime = 1;

    readonly Bags bags;
    readonly FightRules rules;

    public Gathering(Routes routes, Bags bags, FightRules rules)
    {
        this.bags = bags;
        this.rules = rules;
        routes.On<StartCollectReq>(Start);
        routes.On<FinishCollectReq>(Finish);
        routes.On<AbortCollectReq>(Abort);
        routes.On<GetCollectInfoReq>(List);
    }

    /// <summary>
    /// Start and Finish both search here, so a player who has since moved away or can no longer act
    /// gets null, as for an unknown uid.
    /// </summary>
    static Herb? FindInReach(Player player, uint uid) => player.Visit is { IsRunning: true, Character.CanAct: true } visit
        ? visit.Map.Entities.OfType<Herb>()
            .FirstOrDefault(herb => herb.Uid == uid && visit.Character.Position.DistanceTo(herb.Position) <= Reach)
        : null;

    static void Start(Player player, StartCollectReq message)
    {
        var herb = FindInReach(player, message.uid);
        player.Visit?.Gathering = herb is null ? null : (herb, herb.Map.Now);
        player.Send(new StartCollectRsp { uid = message.uid, errCode = ErrorCodes.RefusedUnless(herb != null) });
    }

    static void Abort(Player player, AbortCollectReq message)
    {
        player.Visit?.Gathering = null;
        player.Send(new AbortCollectRsp { uid = message.uid });
    }

    /// <summary>Counts the herbs of each type that grow on the player's own map.</summary>
    static void List(Player player, GetCollectInfoReq message)
    {
        var response = new GetCollectInfoRsp();
        if (player.Visit?.Map is { } map && map.Id == message.dupId)
        {
            response.collects.AddRange(map.Entities.OfType<Herb>().CountBy(static herb => herb.TypeId)
                .Select(static type => new DupCollectEle { collectId = type.Key, curNum = type.Value }));
        }
        player.Send(response);
    }

    void Finish(Player player, FinishCollectReq message)
    {
        // Without a visit or an accepted start, the stored herb is null and can't equal the one
        // found below.
        var (started, time) = player.Visit?.Gathering ?? default;
        // Cleared before the checks, so a refused finish needs a new start too.
        player.Visit?.Gathering = null;
        // The bag comes last because giving changes it: an earlier failed condition skips it. If
        // it takes nothing, the herb stays on the map.
        if (FindInReach(player, message.uid) is not { } herb || herb != started || herb.Map.Now - time < MinTime ||
            bags.Give(player, [herb], herb => new ItemStack(rules.Herbs[herb.TypeId].Item, 1)) is [])
        {
            player.Send(new FinishCollectRsp { uid = message.uid, errCode = ErrorCodes.Refused });
            return;
        }
        herb.Map.Remove(herb);
        player.Send(new FinishCollectRsp { uid = herb.Uid, collectId = herb.TypeId });
    }
}
