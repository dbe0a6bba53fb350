using System.Collections.Concurrent;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>
/// Maps message ids to handlers. A handler's first parameter determines who may send the message: any Connection, a signed-in
/// Session, or a Player in the game. Messages from other senders are silently dropped, because a client may not know yet that
/// its session has ended.
/// </summary>
sealed class Routes(Action<string> log)
{
    readonly Dictionary<int, Func<Connection, byte[], Action>> routes = [];
    readonly ConcurrentDictionary<int, bool> loggedUnknownIds = [];

    public void On<T>(Action<Connection, T> handler) where T : Message, new() =>
        routes.Add(Packets.IdOf(MessageType.Of<T>()), (from, body) =>
        {
            var message = MessageCodec.Decode<T>(body);
            return () => handler(from, message);
        });

    public void On<T>(Action<Session, T> handler) where T : Message, new() => On((Connection from, T message) =>
    {
        if (from.Session is { } session) handler(session, message);
    });

    public void On<T>(Action<Player, T> handler) where T : Message, new() => On((Session from, T message) =>
    {
        if (from.Player is { } player) handler(player, message);
    });

    /// <returns>The handler call to run on the world thread, or null if the message has no handler.</returns>
    /// <exception cref="BrokenMessageException">The body doesn't decode as the message type of its id.</exception>
    public Action? Find(Connection from, Packet packet)
    {
        if (routes.TryGetValue(packet.Id, out var route)) return route(from, packet.Body);
        if (loggedUnknownIds.TryAdd(packet.Id, true))
            log($"Message {packet.Id} has no handler. Further ones are dropped silently.");
        return null;
    }
}
