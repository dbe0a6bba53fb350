using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>Accepts clients and dispatches their messages to the world thread, one at a time per client.</summary>
sealed class Listener(WorldThread world, Routes routes, Settings settings, TimeProvider time, Action<string> log) : IDisposable
{
    readonly Socket socket = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    readonly ConcurrentDictionary<SocketConnection, Task> connections = [];
    Task accepting = Task.CompletedTask;
    volatile bool stopping;
    int count;

    /// <summary>Raised on the world thread, after the last message of the connection.</summary>
    public event Action<Connection>? Ended;

    /// <returns>The port that was bound.</returns>
    public int Start()
    {
        socket.Bind(new IPEndPoint(IPAddress.Loopback, settings.Port));
        socket.Listen();
        accepting = Accept();
        return ((IPEndPoint)socket.LocalEndPoint!).Port;
    }

    /// <summary>Sends every client a final message and completes when all connections have closed.</summary>
    public async Task Stop(Message finalMessage)
    {
        Dispose();
        await accepting;
        foreach (var connection in connections.Keys)
        {
            connection.Send(finalMessage);
            connection.Close();
        }
        await Task.WhenAll(connections.Values);
    }

    public void Dispose()
    {
        stopping = true;
        socket.Dispose();
    }

    async Task Accept()
    {
        while (!stopping)
        {
            try
            {
                var client = await socket.AcceptAsync();
                client.NoDelay = true;
                if (connections.Count < settings.MaxConnections || await world.Run(DropStranger)) Add(client);
                else client.Dispose();
            }
            catch (Exception e) when (e is SocketException or ObjectDisposedException)
            {
                // The client disconnected early, the system is out of sockets, or the listener is stopping.
                if (!stopping) await Task.Delay(TimeSpan.FromMilliseconds(100), time);
            }
        }
    }

    void Add(Socket client)
    {
        var connection = new SocketConnection(client, settings, time) { Number = ++count };
        var serving = Serve(connection);
        connections.TryAdd(connection, serving);
        serving.ContinueWith(_ => connections.TryRemove(connection, out var _), TaskScheduler.Default);
    }

    /// <summary>
    /// Disconnects the client that has been connected longest without signing in; refusing new clients instead would let idle
    /// sockets lock everyone out.
    /// </summary>
    /// <returns>False if all have signed in.</returns>
    bool DropStranger()
    {
        var stranger = connections.Keys.Where(static next => next is { Session: null, Fault: null }).MinBy(next => next.Number);
        stranger?.Abort("its place was needed for a new client");
        return stranger != null;
    }

    async Task Serve(SocketConnection connection)
    {
        await connection.Run(async packet =>
        {
            if (routes.Find(connection, packet) is { } work) await world.Run(work);
        });
        if (connection.Fault is { } fault) log($"Connection {connection.Number} was cut off: {fault}");
        await world.Run(() => Ended?.Invoke(connection));
    }
}
