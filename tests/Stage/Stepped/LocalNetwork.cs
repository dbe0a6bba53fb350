using System.Buffers.Binary;
using System.Net.Sockets;
using Vorn.Net;
using Vorn.Server.Tests;

namespace Vorn.World.Tests;

/// <summary>Connects one client to a stepped server in memory. Bytes move only in <see cref="Exchange"/>.</summary>
sealed class LocalNetwork(SteppedServer server) : INetwork
{
    readonly List<Link> links = [];

    /// <summary>While set, connection attempts are refused.</summary>
    public bool IsDown { get; set; }

    public void Run(Action work) => work();

    public ILink? Connect(string host, int port, bool isIp)
    {
        if (IsDown) throw new SocketException((int)SocketError.ConnectionRefused);
        links.Add(new Link(server));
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

    sealed class Link(SteppedServer server) : Server.Connection, ILink
    {
        readonly Queue<byte[]> toServer = [];
        readonly Queue<byte> toClient = [];
        (byte[] Buffer, TaskCompletionSource<int> Done)? receive;

        public bool HasEnded { get; private set; }

        public override void Send(byte[] packets) => Array.ForEach(packets, toClient.Enqueue);

        public override void Close() => HasEnded = true;

        public void Dispose() => HasEnded = true;

        ValueTask ILink.Send(byte[] packet)
        {
            toServer.Enqueue(packet);
            return default;
        }

        ValueTask<int> ILink.Receive(byte[] buffer)
        {
            receive = (buffer, new TaskCompletionSource<int>());
            return new ValueTask<int>(receive.Value.Done.Task);
        }

        public void Exchange()
        {
            while (toServer.TryDequeue(out var packet))
                server.Deliver(this, new Server.Packet(BinaryPrimitives.ReadUInt16BigEndian(packet.AsSpan(4)), packet[6..]));
            while (toClient.Count > 0 && receive is var (buffer, done))
            {
                var count = Math.Min(buffer.Length, toClient.Count);
                for (var i = 0; i < count; i++) buffer[i] = toClient.Dequeue();
                receive = null;
                // The client's receive loop continues inside this call, and asks for more.
                done.SetResult(count);
            }
            if (HasEnded) server.Core.Sessions.Detach(this);
        }
    }
}
