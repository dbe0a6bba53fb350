using System.Collections.Concurrent;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>
/// Which method handles which message. Its first parameter says who may send the message: anyone with a connection, a
/// client that has signed in, or a player in the game. What others send is dropped: a client may not know yet that its
/// session is over.
/// </summary>
sealed class Routes(Action<string> log)
{
    readonly Dictionary<int, Func<Connection, byte[], Action>> routes = [];
    readonly ConcurrentDictionary<int, bool> strange = [];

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

    /// <returns>What the world thread has to do about the packet.</returns>
    /// <exception cref="BrokenMessageException">The packet doesn't hold the message that it names.</exception>
    public Action? Find(Connection from, Packet packet)
    {
        if (routes.TryGetValue(packet.Id, out var route)) return route(from, packet.Body);
        if (strange.TryAdd(packet.Id, true)) log($"Nothing here handles message {packet.Id}; said once.");
        return null;
    }
}
