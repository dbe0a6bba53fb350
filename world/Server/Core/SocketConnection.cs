using System.Net.Sockets;
using System.Threading.Channels;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>One client's socket. Each connection has its own send queue, so a slow client never blocks the others.</summary>
sealed class SocketConnection : Connection, IDisposable
{
    readonly Channel<byte[]> sendQueue = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    readonly Socket socket;
    readonly Settings settings;
    readonly TimeProvider time;
    readonly ITimer idleTimer;
    volatile bool closing;
    long queuedBytes;

    public SocketConnection(Socket socket, Settings settings, TimeProvider time)
    {
        this.socket = socket;
        this.settings = settings;
        this.time = time;
        idleTimer = time.CreateTimer(_ => Abort("silent for too long"), null, settings.IdleTimeout, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Counts up from 1 in the order of connecting.</summary>
    public int Number { get; init; }

    /// <summary>Why the server dropped the client; null if it didn't.</summary>
    public string? Fault { get; private set; }

    public override void Send(byte[] packets)
    {
        if (Volatile.Read(ref queuedBytes) > settings.MaxQueuedBytes) Abort("reads too slowly");
        else if (sendQueue.Writer.TryWrite(packets)) Interlocked.Add(ref queuedBytes, packets.Length);
    }

    /// <summary>Closes gracefully: flushes the send queue, and disposes the socket after the linger time at the latest.</summary>
    public override void Close()
    {
        closing = true;
        sendQueue.Writer.TryComplete();
        _ = DisposeLater();
    }

    /// <summary>Passes received packets to the callback, one at a time, until the connection ends.</summary>
    public async Task Run(Func<Packet, Task> receive)
    {
        var sending = SendAll();
        try
        {
            await ReceiveAll(receive);
        }
        catch (BrokenMessageException e)
        {
            Fault ??= e.Message;
        }
        catch (Exception e) when (e is IOException or SocketException or ObjectDisposedException)
        {
            // One side closed the connection.
        }
        Dispose();
        await sending;
    }

    /// <summary>Closes immediately, discarding queued data.</summary>
    public void Dispose()
    {
        sendQueue.Writer.TryComplete();
        idleTimer.Dispose();
        socket.Dispose();
    }

    /// <summary>Closes immediately and records the reason.</summary>
    public void Abort(string fault)
    {
        Fault ??= fault;
        Dispose();
    }

    async Task DisposeLater()
    {
        await Task.Delay(settings.Linger, time);
        Dispose();
    }

    async Task ReceiveAll(Func<Packet, Task> receive)
    {
        var packets = new PacketReader(new BufferedStream(new NetworkStream(socket), 8192));
        var limiter = new RateLimiter(time, settings.PacketsPerSecond, settings.PacketBurst);
        while (await packets.Read() is { } packet)
        {
            // Keep draining while closing: closing a socket with unread data resets it, which can lose the last data sent.
            if (closing) continue;
            // A client over the rate limit is read more slowly, until TCP back-pressure blocks it.
            if (limiter.Next() is var wait && wait > TimeSpan.Zero) await Task.Delay(wait, time);
            await receive(packet);
            // Only signed-in clients reset the idle timer, so an anonymous client can't stay connected by sending.
            if (Session is not null) idleTimer.Change(settings.IdleTimeout, Timeout.InfiniteTimeSpan);
        }
    }

    async Task SendAll()
    {
        try
        {
            var stream = new BufferedStream(new NetworkStream(socket), 65536);
            while (await sendQueue.Reader.WaitToReadAsync())
            {
                while (sendQueue.Reader.TryRead(out var packets))
                {
                    await stream.WriteAsync(packets);
                    Interlocked.Add(ref queuedBytes, -packets.Length);
                }
                await stream.FlushAsync();
            }
            socket.Shutdown(SocketShutdown.Send);
        }
        catch (Exception e) when (e is IOException or SocketException or ObjectDisposedException)
        {
            // The receive loop notices the failure by itself.
        }
    }
}
