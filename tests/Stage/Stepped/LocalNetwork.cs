using System.Buffers.Binary;
using System.Net.Sockets;
using Vorn.Net;
using Vorn.Server.Tests;

namespace Vorn.World.Tests;

/// <summary>Connects one client to a stepped server in memory. Bytes move only in <see cref="Exchange"/>.</summary>
sealed class LocalNetwork(SteppedServer server, TimeProvider time) : INetwork
{
    readonly List<Link> links = [];

    /// <summary>How long the bytes take in each direction; a change also applies to those on their way.</summary>
    public TimeSpan Delay { get; set; }

    /// <summary>While set, connection attempts are refused.</summary>
    public bool IsDown { get; set; }

    TimeSpan Now => time.GetElapsedTime(0);

    public void Run(Action work) => work();

    public ILink? Connect(string host, int port, bool isIp)
    {
        if (IsDown) throw new SocketException((int)SocketError.ConnectionRefused);
        links.Add(new Link(server, this));
        return links[^1];
    }

    /// <summary>Call on the client's thread.</summary>
    public void Exchange()
    {
        foreach (var link in links) link.Exchange();
        links.RemoveAll(static link => link.HasEnded);
    }

    /// <summary>Loses the connection and all that is on its way. The client notices when heartbeats go unanswered.</summary>
    public void Cut(bool serverNotices)
    {
        if (serverNotices) links.ForEach(server.Core.Sessions.Detach);
        links.Clear();
    }

    sealed class Link(SteppedServer server, LocalNetwork network) : Server.Connection, ILink
    {
        readonly Wire toServer = new(network), toClient = new(network);
        readonly Queue<byte> received = [];
        (byte[] Buffer, TaskCompletionSource<int> Done)? receive;
        bool isDisposed;

        public bool HasEnded { get; private set; }

        public override void Send(byte[] packets) => toClient.Send(packets);

        public override void Close() => HasEnded = true;

        // The client's side is as strict as a socket.
        public void Dispose()
        {
            ObjectDisposedException.ThrowIf(isDisposed, this);
            isDisposed = true;
            HasEnded = true;
        }

        ValueTask ILink.Send(byte[] packet)
        {
            ObjectDisposedException.ThrowIf(isDisposed, this);
            toServer.Send(packet);
            return default;
        }

        ValueTask<int> ILink.Receive(byte[] buffer)
        {
            ObjectDisposedException.ThrowIf(isDisposed, this);
            receive = (buffer, new TaskCompletionSource<int>());
            return new ValueTask<int>(receive.Value.Done.Task);
        }

        public void Exchange()
        {
            while (toServer.Receive() is { } packet)
                server.Deliver(this, new Server.Packet(BinaryPrimitives.ReadUInt16BigEndian(packet.AsSpan(4)), packet[6..]));
            while (toClient.Receive() is { } packets) Array.ForEach(packets, received.Enqueue);
            while (received.Count > 0 && receive is var (buffer, done))
            {
                var count = Math.Min(buffer.Length, received.Count);
                for (var i = 0; i < count; i++) buffer[i] = received.Dequeue();
                receive = null;
                // The client's receive loop continues inside this call, and asks for more.
                done.SetResult(count);
            }
            if (HasEnded) server.Core.Sessions.Detach(this);
        }
    }

    /// <summary>The bytes on their way in one direction.</summary>
    sealed class Wire(LocalNetwork network)
    {
        readonly Queue<(TimeSpan SendTime, byte[] Bytes)> queue = [];

        public void Send(byte[] bytes) => queue.Enqueue((network.Now, bytes));

        /// <summary>Returns the next bytes that have arrived, or null.</summary>
        public byte[]? Receive() =>
            queue.TryPeek(out var next) && network.Now - next.SendTime >= network.Delay ? queue.Dequeue().Bytes : null;
    }
}
