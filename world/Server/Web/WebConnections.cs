using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>
/// Limits the number of web connections. At the limit, a new connection replaces the one that has been idle longest; refusing
/// it instead would let idle sockets lock everyone out. Thread-safe.
/// </summary>
sealed class WebConnections(int limit)
{
    readonly Dictionary<string, Entry> open = [];
    long activityCount;

    public async Task TrackConnection(ConnectionContext connection, Func<Task> serve)
    {
        Admit(connection)?.Abort();
        try
        {
            await serve();
        }
        finally
        {
            lock (open) open.Remove(connection.ConnectionId);
        }
    }

    public async Task TrackRequest(HttpContext context, RequestDelegate serve)
    {
        SetBusy(context.Connection.Id, true);
        try
        {
            await serve(context);
        }
        finally
        {
            SetBusy(context.Connection.Id, false);
        }
    }

    /// <returns>The connection to close, if any. One that is serving a request is chosen only if all are.</returns>
    ConnectionContext? Admit(ConnectionContext connection)
    {
        lock (open)
        {
            var evicted = open.Count < limit ? null : open.Values.MinBy(entry => (entry.IsBusy, entry.LastActivity)).Connection;
            if (evicted != null) open.Remove(evicted.ConnectionId);
            open[connection.ConnectionId] = new Entry(connection, IsBusy: false, ++activityCount);
            return evicted;
        }
    }

    void SetBusy(string id, bool isBusy)
    {
        lock (open)
        {
            if (open.TryGetValue(id, out var entry)) open[id] = new Entry(entry.Connection, isBusy, ++activityCount);
        }
    }

    readonly record struct Entry(ConnectionContext Connection, bool IsBusy, long LastActivity);
}
