using CusProtobuf;

namespace Vorn.Server;

/// <summary>Handles role selection, entering the game and leaving it.</summary>
sealed class Entrance
{
    static readonly TimeSpan doubleClickWindow = TimeSpan.FromSeconds(2);

    readonly Sessions sessions;
    readonly Roles roles;
    readonly Uids uids;
    readonly TimeProvider time;

    public Entrance(Routes routes, Sessions sessions, Roles roles, Uids uids, TimeProvider time)
    {
        this.sessions = sessions;
        this.roles = roles;
        this.uids = uids;
        this.time = time;
        routes.On<RoleListReq>(ListRoles);
        routes.On<SelectRoleReq>(Enter);
        routes.On<ExitPlayerReq>(Leave);
        // Clients in the game report each button press; the sample world keeps no statistics.
        routes.On(static (Player _, ReportOneActionMonitorReq _) => { });
    }

    /// <summary>Raised with the role's id, before any of its state is sent.</summary>
    public event Action<long>? Entering;

    /// <summary>Raised when a role has entered the game.</summary>
    public event Action<Player>? Entered;

    /// <summary>
    /// Later, or on another connection, a repeated request means that the client is back at role selection or has missed the
    /// response.
    /// </summary>
    static bool IsDoubleClick(Player player, DateTimeOffset now) =>
        player.EntryConnection == player.Session.Connection && now - player.Entered < doubleClickWindow;

    /// <summary>A client in the game that requests the list has gone back to role selection.</summary>
    void ListRoles(Session session, RoleListReq message)
    {
        sessions.RemovePlayer(session);
        var response = new RoleListRsp();
        response.rolelist.AddRange(roles.List(session));
        session.Send(response);
    }

    void Enter(Session session, SelectRoleReq message)
    {
        var now = time.GetUtcNow();
        if (session.Player is { } before && before.Role.Id == message.id && IsDoubleClick(before, now)) return;
        if (roles.Find(session, message.id) is not { } role)
        {
            session.Send(new SelectRoleRsp { errCode = (int)EProtoErrorCode.RoleNotExist, id = message.id });
            return;
        }
        sessions.RemovePlayer(session);
        Entering?.Invoke(role.Id);
        var player = session.Player = new Player(session, role, uids.Next(), now) { Language = (Language)message.language };
        player.Send(new SelectRoleRsp { id = role.Id });
        player.Send(new EnterGameRsp { playerId = role.Id, serverId = role.Realm });
        player.Send(new SyncServerTimeRsp { serverTime = now.ToUnixTimeMilliseconds() });
        player.Send(role.ToInit());
        Entered?.Invoke(player);
    }

    void Leave(Session session, ExitPlayerReq message)
    {
        sessions.RemovePlayer(session);
        session.Send(new ExitPlayerRsp());
    }
}
