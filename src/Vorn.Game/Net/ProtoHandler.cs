using System.Net.Sockets;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Net;

public sealed class BufferObj
{
    public const int bufferSize = 65536;

    public readonly byte[] buffer = new byte[bufferSize];
}

/// <summary>
/// Reads and writes one link. Send and Close are called on the main thread; messages are delivered on the thread that
/// received them. Packets are sent in order and never interleaved.
/// </summary>
public sealed class ProtoHandler
{
    readonly ILink link;
    readonly Log log;
    readonly PacketParser parser;
    readonly BufferObj bObj = new();
    readonly Lock receiveLock = new(), sendLock = new();

    /// <summary>Null once the link is closed or a send has failed.</summary>
    Queue<byte[]>? messageForSendQueue = new();
    bool isSending;

    /// <param name="received">Called with each message's id and body; never called after <see cref="Close"/> returns.</param>
    internal ProtoHandler(ILink link, Log log, BodyPool bodies, BaseDelegate<int, byte[]> received)
    {
        this.link = link;
        this.log = log;
        parser = new PacketParser(bodies, received);
    }

    bool IsClosed
    {
        get
        {
            lock (receiveLock) return parser.IsClosed;
        }
    }

    /// <summary>Starts the receive loop, which may occupy the calling thread for as long as data is available.</summary>
    public void Start() => _ = Receive();

    public void Send(byte[] packet)
    {
        lock (sendLock)
        {
            if (messageForSendQueue == null) return;
            messageForSendQueue.Enqueue(packet);
            if (isSending) return;
            isSending = true;
        }
        _ = SendQueued();
    }

    /// <summary>Only the first call has an effect: both a broken packet and the heartbeat's timeout close the link.</summary>
    public void Close()
    {
        lock (receiveLock)
        {
            if (parser.IsClosed) return;
            parser.Close();
        }
        lock (sendLock) messageForSendQueue = null;
        try
        {
            link.Dispose();
        }
        catch (SocketException e)
        {
            log.Warning($"protoHandler Close{e.Message}");
        }
    }

    /// <summary>Parses the bytes in the range [offset, end).</summary>
    public void HandleData(byte[] buffer, int offset, int end) => parser.Read(buffer.AsSpan(offset, end - offset));

    async Task Receive()
    {
        try
        {
            while (await link.Receive(bObj.buffer).ConfigureAwait(false) is > 0 and var count && ParseReceived(count)) { }
        }
        catch (InvalidDataException e)
        {
            log.Error($"The connection to the server is closed: {e.Message}");
            Close();
        }
        catch (Exception e)
        {
            // A broken link is handled like one closed by the server: the heartbeat times out.
            if (!IsClosed && e is not SocketException) log.Error($"接收错误: {e.Message}");
        }
    }

    bool ParseReceived(int count)
    {
        lock (receiveLock)
        {
            HandleData(bObj.buffer, 0, count);
            return !parser.IsClosed;
        }
    }

    async Task SendQueued()
    {
        try
        {
            while (NextToSend() is { } packet) await link.Send(packet).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            if (!IsClosed) log.Warning($"发送错误: {e.Message}");
            // Only stop sending; there may still be data to receive.
            lock (sendLock) messageForSendQueue = null;
        }
    }

    byte[]? NextToSend()
    {
        lock (sendLock)
        {
            byte[]? packet = null;
            isSending = messageForSendQueue?.TryDequeue(out packet) == true;
            return packet;
        }
    }
}
