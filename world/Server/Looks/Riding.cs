using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Gets players on and off their mounts. While the riding feature is open, a client asks to mount by itself whenever its player
/// is at ease; so the feature is open only while the player has called a mount.
/// </summary>
sealed class Riding
{
    const int RidingFeature = 301;

    public Riding(Routes routes, Travel travel, Looks looks, Movement movement, Fights fights)
    {
        routes.On((Player player, RideMountReq _) => Mount(player));
        routes.On((Player player, DownMountReq _) => Dismount(player));
        looks.Changed += Follow;
        // A client forgets that it rides whenever it loads a map, also after a reconnect.
        travel.Sending += static character => character.SetRiding(false);
        travel.Started += static character =>
        {
            if (character.Look.CanRide) Offer(character);
        };
        // Clients take a rider off the mount for a rush and for a skill's motion, and show no hits on a rider.
        movement.Rushing += Unseat;
        fights.Casting.Started += static (caster, skill) =>
        {
            if (skill.Motions.Length > 0) Unseat(caster);
        };
        fights.Damage.Dealt += static (_, target, _) => Unseat(target);
    }

    static void Mount(Player player)
    {
        var rider = player.Visit is { IsRunning: true, Character.CanMount: true } visit ? visit.Character : null;
        // The response goes first: a client that isn't riding by its own flag discards the mount's id.
        player.Send(new RideMountRsp { errCode = ErrorCodes.RefusedUnless(rider != null) });
        rider?.SetRiding(true);
    }

    static void Dismount(Player player)
    {
        player.Send(new DownMountRsp());
        player.Visit?.Character.SetRiding(false);
    }

    static void Unseat(Creature creature)
    {
        if (creature is PlayerCharacter { IsRiding: true } rider) Dismount(rider.Player);
        else if (creature is Bot bot) bot.SetRiding(false);
    }

    static void Offer(PlayerCharacter character) =>
        character.Player.Send(new FuncOpenRsp { funcId = RidingFeature, isNewFunc = 0 });

    static void Follow(PlayerCharacter character, Look before)
    {
        if (character.Look.CanRide == before.CanRide) return;
        if (character.Look.CanRide)
        {
            Offer(character);
            Mount(character.Player);
            return;
        }
        character.Player.Send(new FuncCloseRsp { funcId = RidingFeature });
        Unseat(character);
    }
}
