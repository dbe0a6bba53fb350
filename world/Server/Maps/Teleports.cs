/*
 * Answers two requests, each first with its own response and then with the move. Within a map,
 * Finish moves the character, saves its location and sends the final position. For another map,
 * Travel.Enter takes over, and Travel.Start sends that position once the client has loaded.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Teleports players to nodes and NPCs. A client reports no moves until its teleport ends with TeleportPosRsp, so a refusal
/// ends that way too, at the old position.
/// </summary>
sealed class Teleports
{
    readonly Travel travel;
    readonly Locations locations;

    public Teleports(Routes routes, Travel travel, Locations locations)
    {
        this.travel = travel;
        this.locations = locations;
        routes.On<TeleportReq>(ToNode);
        routes.On<TeleportNpcReq>(ToNpc);
    }

    void ToNode(Player player, TeleportReq message)
    {
        if (player.Visit is not { IsRunning: true } visit) return;
        // A dupId of 0 means the current map, which skips the checks of FindOpenMap.
        var isHere = message.dupId == 0 || message.dupId == visit.Map.Id;
        var map = isHere ? visit.Map.Data : travel.FindOpenMap(player, message.dupId);
        var point = map?.Nodes.FindDestination((int)message.pointId);
        var error = ErrorCodes.RefusedUnless(point != null);
        player.Send(new TeleportRsp { pointId = message.pointId, dupId = message.dupId, errCode = error });
        if (point is null || isHere)
        {
            Finish(player, visit, point);
            return;
        }
        travel.Enter(player, map!, point);
        // Enter has replaced player.Visit, so the flag must go on the new visit, not on the local
        // one.
        player.Visit.EndsTeleport = true;
    }

    void ToNpc(Player player, TeleportNpcReq message)
    {
        if (player.Visit is not { IsRunning: true } visit) return;
        var npc = Array.Find(visit.Map.Data.Nodes.Npcs, npc => npc.TypeId == message.npcId);
        player.Send(new TeleportNpcRsp { npcId = message.npcId, errCode = ErrorCodes.RefusedUnless(npc != null) });
        Finish(player, visit, npc?.MeetingPoint);
    }

    void Finish(Player player, Visit visit, MapPoint? point)
    {
        var character = visit.Character;
        // With no point, or no ground near it, the character stays where it is.
        character.TeleportTo((point is null ? null : visit.Map.Ground.Nearest(point.Position)) ?? character.Position);
        locations.Save(character);
        player.Send(new TeleportPosRsp { pos = character.Position.ToMessage() });
    }
}
