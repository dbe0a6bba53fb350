using CusProtobuf;

namespace Vorn.Server;

/// <summary>Handles entering the game with a selected role, and leaving it.</summary>
sealed class Entrance
{
    static readonly TimeSpan doubleClickWindow = TimeSpan.FromSeconds(2);

    readonly Roles roles;
    readonly Settings settings;
    readonly TimeProvider time;
    uint lastUid;

    public Entrance(Routes routes, Sessions sessions, Roles roles, Settings settings, TimeProvider time)
    {
        this.roles = roles;
        this.settings = settings;
        this.time = time;
        routes.On<SelectRoleReq>(Enter);
        routes.On<WaitForStartReq>(Start);
        routes.On<ExitPlayerReq>(Leave);
        sessions.Resumed += player => SendToMap(player, resumed: true);
    }

    /// <summary>Raised when a role has entered the game, before it is sent to its map.</summary>
    public event Action<Player>? Entered;

    void Enter(Session session, SelectRoleReq message)
    {
        var now = time.GetUtcNow();
        // Ignore a double click. A later repeat means the client went back to role selection or missed the response.
        if (session.Player is { } before && before.Role.Id == message.id && now - before.Entered < doubleClickWindow) return;
        if (roles.Find(session, message.id) is not { } role)
        {
            session.Send(new SelectRoleRsp { errCode = (int)EProtoErrorCode.RoleNotExist, id = message.id });
            return;
        }
        var player = session.Player = new Player(session, role, ++lastUid, now) { Language = (Language)message.language };
        player.Send(new SelectRoleRsp { id = role.Id });
        player.Send(new EnterGameRsp { playerId = role.Id, serverId = role.Realm });
        player.Send(new SyncServerTimeRsp { serverTime = now.ToUnixTimeMilliseconds() });
        player.Send(role.ToInit());
        player.Send(new FuncInitRsp());
        player.Send(new GuideInitRsp());
        Entered?.Invoke(player);
        SendToMap(player, resumed: false);
    }

    /// <summary>Called when the client has loaded the map.</summary>
    static void Start(Player player, WaitForStartReq message) => player.Send(new WaitForStartRsp());

    static void Leave(Session session, ExitPlayerReq message)
    {
        session.Player = null;
        session.Send(new ExitPlayerRsp());
    }

    void SendToMap(Player player, bool resumed)
    {
        if (settings.Map == 0) return;
        var response = new TransferSceneRsp { sceneId = settings.Map };
        if (resumed) response.reconnect = 1;
        player.Send(response);
        player.Send(new EnterDupRsp { role = player.Role.ToActor(player.Uid) });
    }
}
