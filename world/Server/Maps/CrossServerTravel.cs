using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Visits to the cross-server map, where the players of all realms meet. A client remembers its visit until it is told
/// otherwise, even across a change of role, so every map is preceded by a message that names its server.
/// </summary>
sealed class CrossServerTravel
{
    /// <summary>Any kind above 0 is neutral ground: clients show the name of every player's server, and nobody invades.</summary>
    const int NeutralServer = 1;

    readonly Travel travel;

    public CrossServerTravel(Routes routes, Travel travel)
    {
        this.travel = travel;
        routes.On<BackServerReq>(GoHome);
        travel.Sending += AnnounceServer;
    }

    static void AnnounceServer(PlayerCharacter character) => character.Player.Send(character.Map.Data.IsCrossServer
        ? new EnterServerRsp { serverType = NeutralServer, serverId = Realms.CrossServer }
        : new BackServerRsp());

    void GoHome(Player player, BackServerReq message)
    {
        if (player.Visit is { IsRunning: true, Map.Data.IsCrossServer: true }) travel.SendHome(player);
        else player.Send(new BackServerRsp { errCode = ErrorCodes.Refused });
    }
}
