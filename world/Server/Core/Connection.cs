using System.Net.Sockets;
using System.Threading.Channels;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>One client's socket. What is sent waits in a line of its own, so that a slow client holds nobody up.</summary>
sealed class Connection : IDisposable
{
    readonly Channel<byte[]> line = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    readonly Socket socket;
    readonly Settings settings;
    readonly TimeProvider time;
    readonly ITimer silence;
    volatile bool closing;
    long waiting;

    public Connection(Socket socket, Settings settings, TimeProvider time)
    {
        this.socket = socket;
        this.settings = settings;
        this.time = time;
        silence = time.CreateTimer(_ => Cut("silent for too long"), null, settings.Silence, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Null until the client has signed in. Belongs to the world thread.</summary>
    public Session? Session { get; set; }

    /// <summary>Why the server gave the client up, if it did.</summary>
    public string? Fault { get; private set; }

    public void Send(Message message) => Send(Packets.Pack(message));

    public void Send(byte[] packets)
    {
        if (Volatile.Read(ref waiting) > settings.MaxWaiting) Cut("reads too slowly");
        else if (line.Writer.TryWrite(packets)) Interlocked.Add(ref waiting, packets.Length);
    }

    /// <summary>Ends the connection when all that was sent has left, or soon in any case.</summary>
    public void Close()
    {
        closing = true;
        line.Writer.TryComplete();
        _ = DisposeLater();
    }

    /// <summary>Passes on one packet after the other until the connection has ended.</summary>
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
            // Either side has ended the connection.
        }
        Dispose();
        await sending;
    }

    /// <summary>Ends the connection at once.</summary>
    public void Dispose()
    {
        line.Writer.TryComplete();
        silence.Dispose();
        socket.Dispose();
    }

    void Cut(string fault)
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
        var pace = new Pace(time, settings.PacketsPerSecond, settings.PacketsAtOnce);
        while (await packets.Read() is { } packet)
        {
            // A socket that is closed with unread bytes takes back what it sent last, so a closing one reads on.
            if (closing) continue;
            // Whoever sends too much is read more slowly, until his own end blocks him.
            if (pace.Next() is var wait && wait > TimeSpan.Zero) await Task.Delay(wait, time);
            await receive(packet);
            // Guests get no more time, however much they send.
            if (Session is not null) silence.Change(settings.Silence, Timeout.InfiniteTimeSpan);
        }
    }

    async Task SendAll()
    {
        try
        {
            var stream = new BufferedStream(new NetworkStream(socket), 65536);
            while (await line.Reader.WaitToReadAsync())
            {
                while (line.Reader.TryRead(out var packets))
                {
                    await stream.WriteAsync(packets);
                    Interlocked.Add(ref waiting, -packets.Length);
                }
                await stream.FlushAsync();
            }
            socket.Shutdown(SocketShutdown.Send);
        }
        catch (Exception e) when (e is IOException or SocketException or ObjectDisposedException)
        {
            // The receiving side finds out by itself.
        }
    }
}
