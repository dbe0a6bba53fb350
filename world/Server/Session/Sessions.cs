using System.Security.Cryptography;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Handles sign-in, with one session per account, and resuming a session after a lost connection.</summary>
sealed class Sessions
{
    /// <summary>The reconnect error code that makes the client sign in again.</summary>
    const int SignInAgain = 1;

    readonly Dictionary<string, Session> sessions = [];
    readonly Accounts accounts;
    readonly Roles roles;
    readonly Settings settings;
    readonly TimeProvider time;

    public Sessions(Routes routes, Accounts accounts, Roles roles, Settings settings, TimeProvider time)
    {
        this.accounts = accounts;
        this.roles = roles;
        this.settings = settings;
        this.time = time;
        routes.On<HeartbeatReq>(Heartbeat);
        routes.On<AuthReq>(SignIn);
        routes.On<ReconnectReq>(Resume);
    }

    /// <summary>Raised when a player has reconnected. The client has discarded its state, so listeners must resend it.</summary>
    public event Action<Player>? Resumed;

    /// <summary>Raised when a player's connection has ended. The player may still be resumed.</summary>
    public event Action<Player>? Disconnected;

    /// <summary>Raised when a player has left the game for good.</summary>
    public event Action<Player>? Left;

    /// <summary>All players in the game, including disconnected ones.</summary>
    public IEnumerable<Player> Players => sessions.Values.Select(session => session.Player).OfType<Player>();

    /// <summary>Detaches a closed connection from its session and starts the reconnect timeout.</summary>
    public void Detach(Connection connection)
    {
        if (connection.Session is not { } session) return;
        session.Connection = null;
        session.ExpiresAt = time.GetUtcNow() + settings.ReconnectTimeout;
        if (session.Player is { } player) Disconnected?.Invoke(player);
    }

    /// <summary>Takes the session's role, if any, out of the game.</summary>
    public void RemovePlayer(Session session)
    {
        if (session.Player is not { } player) return;
        session.Player = null;
        Left?.Invoke(player);
    }

    public void EndExpired()
    {
        var now = time.GetUtcNow();
        foreach (var session in sessions.Values)
            if (session.Connection is null && session.ExpiresAt <= now) End(session);
    }

    static void Heartbeat(Connection connection, HeartbeatReq message) =>
        connection.Send(new HeartbeatRsp { timestamp = message.timestamp });

    void SignIn(Connection connection, AuthReq message)
    {
        // Clients that send no realm get the first one.
        var realm = message.entryId == 0 ? Realms.First : message.entryId;
        if (accounts.Redeem(message.token ?? "") is not { } account || !Realms.Has(realm))
        {
            connection.Send(new AuthRsp { errCode = ErrorCodes.Refused });
            return;
        }
        foreach (var old in sessions.Values.Where(old => old.Account == account.Id)) TakeOver(old, connection);
        var session = new Session(RandomNumberGenerator.GetHexString(32, lowercase: true), account.Id, realm);
        sessions.Add(session.Token, session);
        Attach(session, connection);
        var response = new AuthRsp { session = session.Token };
        response.rolelist.AddRange(roles.List(session));
        session.Send(response);
    }

    void TakeOver(Session old, Connection by)
    {
        if (old.Connection is { } connection && connection != by)
        {
            connection.Send(new RepeatLoginRsp());
            connection.Close();
        }
        End(old);
    }

    void Resume(Connection connection, ReconnectReq message)
    {
        EndExpired();
        if (!sessions.TryGetValue(message.session ?? "", out var session))
        {
            connection.Send(new ReconnectRsp { errCode = SignInAgain });
            return;
        }
        Attach(session, connection);
        session.Send(new ReconnectRsp { playerId = session.Player?.Role.Id ?? 0 });
        if (session.Player is { } player) Resumed?.Invoke(player);
    }

    /// <summary>Binds the session to the connection, releasing any previous binding of either.</summary>
    void Attach(Session session, Connection connection)
    {
        if (connection.Session is { } before && before != session) End(before);
        if (session.Connection is { } old && old != connection)
        {
            // The client has abandoned the old connection, even if it still looks open here.
            old.Session = null;
            old.Close();
        }
        session.Connection = connection;
        connection.Session = session;
    }

    void End(Session session)
    {
        sessions.Remove(session.Token);
        if (session.Connection is { } connection) connection.Session = null;
        session.Connection = null;
        RemovePlayer(session);
    }
}
