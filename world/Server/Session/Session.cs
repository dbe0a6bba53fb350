using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>
/// An account signed in to a realm. Outlives its connection for a while, to allow reconnecting. World thread only.
/// </summary>
sealed class Session(string token, long account, int realm)
{
    /// <summary>The secret that a client presents to resume the session on a new connection.</summary>
    public string Token => token;

    public long Account => account;

    public int Realm => realm;

    /// <summary>Null while the client is disconnected.</summary>
    public Connection? Connection { get; set; }

    /// <summary>When the session expires if the client stays disconnected.</summary>
    public DateTimeOffset ExpiresAt { get; set; }

    /// <summary>Null until the client has chosen a role.</summary>
    public Player? Player { get; set; }

    /// <summary>Drops the message while disconnected; the client re-enters its map after reconnecting.</summary>
    public void Send(Message message) => Connection?.Send(message);
}
