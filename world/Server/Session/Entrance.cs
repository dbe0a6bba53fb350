using CusProtobuf;

namespace Vorn.Server;

/// <summary>Lets a chosen role into the game, and out again.</summary>
sealed class Entrance
{
    readonly Roles roles;
    readonly Settings settings;
    readonly TimeProvider time;

    public Entrance(Routes routes, Sessions sessions, Roles roles, Settings settings, TimeProvider time)
    {
        this.roles = roles;
        this.settings = settings;
        this.time = time;
        routes.On<SelectRoleReq>(Enter);
        routes.On<ExitPlayerReq>(Leave);
        sessions.Resumed += player => SendToMap(player, resumed: true);
    }

    void Enter(Session session, SelectRoleReq message)
    {
        // Pressed twice.
        if (session.Player != null) return;
        if (roles.Find(session.Account, message.id) is not { } role)
        {
            session.Send(new SelectRoleRsp { errCode = (int)EProtoErrorCode.RoleNotExist, id = message.id });
            return;
        }
        var player = session.Player = new Player(session, role);
        player.Send(new SelectRoleRsp { id = role.Id });
        player.Send(new EnterGameRsp { playerId = role.Id, serverId = Roles.ServerId });
        player.Send(new SyncServerTimeRsp { serverTime = time.GetUtcNow().ToUnixTimeMilliseconds() });
        player.Send(role.ToInit());
        player.Send(new FuncInitRsp());
        player.Send(new GuideInitRsp());
        SendToMap(player, resumed: false);
    }

    static void Leave(Player player, ExitPlayerReq message)
    {
        player.Session.Player = null;
        player.Session.Send(new ExitPlayerRsp());
    }

    void SendToMap(Player player, bool resumed)
    {
        if (settings.Map == 0) return;
        var answer = new TransferSceneRsp { sceneId = settings.Map };
        if (resumed) answer.reconnect = 1;
        player.Send(answer);
    }
}
