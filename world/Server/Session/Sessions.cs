using System.Security.Cryptography;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Signs accounts in, one client each, and lets a client whose link broke go on where it was.</summary>
sealed class Sessions
{
    /// <summary>The client's own meaning of an error code: only a new sign-in helps.</summary>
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
        routes.On<HeartbeatReq>(Beat);
        routes.On<AuthReq>(SignIn);
        routes.On<ReconnectReq>(Resume);
    }

    /// <summary>Raised when a player is back after a broken link. His client has forgotten all that it saw.</summary>
    public event Action<Player>? Resumed;

    /// <summary>All who are in the game, away or not.</summary>
    public IEnumerable<Player> Players => sessions.Values.Select(session => session.Player).OfType<Player>();

    /// <summary>The connection has ended; its session waits for another.</summary>
    public void Part(Connection connection)
    {
        if (connection.Session is not { } session) return;
        session.Connection = null;
        session.End = time.GetUtcNow() + settings.Absence;
    }

    public void EndAbsent()
    {
        var now = time.GetUtcNow();
        foreach (var session in sessions.Values)
            if (session.Connection is null && session.End <= now) End(session);
    }

    static void Beat(Connection connection, HeartbeatReq message) =>
        connection.Send(new HeartbeatRsp { timestamp = message.timestamp });

    void SignIn(Connection connection, AuthReq message)
    {
        // A client that knows no realms gets the first.
        var realm = message.entryId == 0 ? Realms.First : message.entryId;
        if (accounts.Redeem(message.token ?? "") is not { } account || !Realms.Has(realm))
        {
            connection.Send(new AuthRsp { errCode = (int)EProtoErrorCode.SystemError });
            return;
        }
        foreach (var old in sessions.Values.Where(old => old.Account == account.Id)) TakeOver(old, connection);
        var session = new Session(RandomNumberGenerator.GetHexString(32, lowercase: true), account.Id, realm);
        sessions.Add(session.Token, session);
        Join(session, connection);
        var answer = new AuthRsp { session = session.Token };
        answer.rolelist.AddRange(roles.List(session));
        session.Send(answer);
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
        EndAbsent();
        if (!sessions.TryGetValue(message.session ?? "", out var session))
        {
            connection.Send(new ReconnectRsp { errCode = SignInAgain });
            return;
        }
        Join(session, connection);
        session.Send(new ReconnectRsp { playerId = session.Player?.Role.Id ?? 0 });
        if (session.Player is { } player) Resumed?.Invoke(player);
    }

    /// <summary>Ties the two together and loosens whatever they were tied to.</summary>
    void Join(Session session, Connection connection)
    {
        if (connection.Session is { } before && before != session) End(before);
        if (session.Connection is { } old && old != connection)
        {
            // The client has given this one up, whatever it looks like from here.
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
        session.Player = null;
    }
}
