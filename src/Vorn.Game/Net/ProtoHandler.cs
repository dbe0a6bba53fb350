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
/// Reads and writes one link. The main thread sends and closes; messages are taken on whatever thread the network has them
/// arrive, and packets leave one after the other, each as a whole.
/// </summary>
public sealed class ProtoHandler
{
    readonly ILink link;
    readonly Log log;
    readonly PacketParser parser;
    readonly BufferObj bObj = new();
    readonly Lock reading = new(), sending = new();

    /// <summary>None once nothing can be sent any more.</summary>
    Queue<byte[]>? messageForSendQueue = new();
    bool isSending;

    /// <param name="received">Gets the id and the body of each message, until <see cref="Close"/> returns.</param>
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
            lock (reading) return parser.IsClosed;
        }
    }

    /// <summary>Receives from now on. It may keep its thread for as long as there is something to read.</summary>
    public void Start() => _ = Receive();

    public void Send(byte[] packet)
    {
        lock (sending)
        {
            if (messageForSendQueue == null) return;
            messageForSendQueue.Enqueue(packet);
            if (isSending) return;
            isSending = true;
        }
        _ = SendWaiting();
    }

    public void Close()
    {
        lock (reading) parser.Close();
        lock (sending) messageForSendQueue = null;
        try
        {
            link.Dispose();
        }
        catch (SocketException e)
        {
            log.Warning($"protoHandler Close{e.Message}");
        }
    }

    /// <summary>Takes what lies in the buffer from the offset up to the end.</summary>
    public void HandleData(byte[] buffer, int offset, int end) => parser.Read(buffer.AsSpan(offset, end - offset));

    async Task Receive()
    {
        try
        {
            while (await link.Receive(bObj.buffer).ConfigureAwait(false) is > 0 and var count && Take(count)) { }
        }
        catch (InvalidDataException e)
        {
            log.Error($"The server sends what can't be read: {e.Message}");
            Close();
        }
        catch (Exception e)
        {
            // A link that breaks ends like one that the server closes: the heart-beat notices the silence.
            if (!IsClosed && e is not SocketException) log.Error($"接收错误: {e.Message}");
        }
    }

    bool Take(int count)
    {
        lock (reading)
        {
            HandleData(bObj.buffer, 0, count);
            return !parser.IsClosed;
        }
    }

    async Task SendWaiting()
    {
        try
        {
            while (NextToSend() is { } packet) await link.Send(packet).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            if (!IsClosed) log.Warning($"发送错误: {e.Message}");
            // There may still be something to read.
            lock (sending) messageForSendQueue = null;
        }
    }

    byte[]? NextToSend()
    {
        lock (sending)
        {
            byte[]? packet = null;
            isSending = messageForSendQueue?.TryDequeue(out packet) == true;
            return packet;
        }
    }
}
