using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>
/// An account that has signed in to one of the realms. It outlives its connection for a while. Belongs to the world thread.
/// </summary>
sealed class Session(string token, long account, int realm)
{
    /// <summary>Takes the session up again on a new connection.</summary>
    public string Token => token;

    public long Account => account;

    public int Realm => realm;

    /// <summary>Null while the client is away.</summary>
    public Connection? Connection { get; set; }

    /// <summary>When a client that is away has been away for too long.</summary>
    public DateTimeOffset End { get; set; }

    /// <summary>Null until the client has chosen a role.</summary>
    public Player? Player { get; set; }

    /// <summary>Whoever is away misses it, and comes to his map anew when he is back.</summary>
    public void Send(Message message) => Connection?.Send(message);
}
