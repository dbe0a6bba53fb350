using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server.Tests;

/// <summary>A minimal game client on a raw socket. Only a hang makes a read time out.</summary>
sealed class Client : IDisposable
{
    static readonly TimeSpan readTimeout = TimeSpan.FromMinutes(3);

    readonly TcpClient socket = new() { NoDelay = true };
    ushort sequence = 65_530;

    public Client(int port) => socket.Connect(IPAddress.Loopback, port);

    /// <summary>The bag received when the role entered the game.</summary>
    public BagInitRsp? Bag { get; private set; }

    public NetworkStream Stream => socket.GetStream();

    public void Send(Message message) => Send(Packets.IdOf(message.MessageType), MessageCodec.Encode(message));

    public void Send(int id, byte[] body) => Stream.Write(Pack(id, body, sequence++));

    public static byte[] Pack(int id, byte[] body, ushort sequence, int? length = null)
    {
        var packet = new byte[6 + body.Length];
        BinaryPrimitives.WriteUInt16BigEndian(packet, (ushort)(length ?? body.Length + 4));
        BinaryPrimitives.WriteUInt16BigEndian(packet.AsSpan(2), sequence);
        BinaryPrimitives.WriteUInt16BigEndian(packet.AsSpan(4), (ushort)id);
        body.CopyTo(packet, 6);
        return packet;
    }

    /// <summary>Reads the next message and asserts its type.</summary>
    public async Task<T> Receive<T>() where T : Message, new()
    {
        var (id, body) = await Read() ?? throw new EndOfStreamException("the server has ended the connection");
        Assert.Equal(typeof(T).Name, ((EProtocol)id).ToString());
        return MessageCodec.Decode<T>(body);
    }

    /// <summary>Reads messages until one of the type arrives.</summary>
    public async Task<T> SkipTo<T>() where T : Message, new()
    {
        while (await Read() is var (id, body))
        {
            if (id == Packets.IdOf(MessageType.Of<T>())) return MessageCodec.Decode<T>(body);
        }
        throw new EndOfStreamException("the server has ended the connection");
    }

    public Task<T> Request<T>(Message request) where T : Message, new()
    {
        Send(request);
        return Receive<T>();
    }

    /// <summary>Selects a role and reads all the initial state messages that follow.</summary>
    public async Task<RoleInitRsp> Enter(long role, long coins = 200)
    {
        var requestTime = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        Assert.Equal(role, (await Request<SelectRoleRsp>(new SelectRoleReq { id = role, language = 1 })).id);
        Assert.Equal(role, (await Receive<EnterGameRsp>()).playerId);
        var serverTime = (await Receive<SyncServerTimeRsp>()).serverTime;
        // Some tests set the server's clock a few seconds ahead.
        Assert.InRange(serverTime, requestTime - 1000, DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() + 9000);
        var state = await Receive<RoleInitRsp>();
        Bag = await Receive<BagInitRsp>();
        Assert.Equal(coins, Assert.Single((await Receive<AssetInitRsp>()).assets).assetNum);
        await Receive<FuncInitRsp>();
        await Receive<GuideInitRsp>();
        return state;
    }

    /// <summary>Returns true if the server closes the connection without sending another message.</summary>
    public async Task<bool> IsClosed() => await Read() is null;

    /// <summary>Reads until the server closes the connection; throws if it stays open.</summary>
    public async Task SkipToEnd()
    {
        while (await Read() != null) { }
    }

    public void Dispose() => socket.Dispose();

    async Task<(int Id, byte[] Body)?> Read()
    {
        var header = new byte[6];
        var body = new List<byte>();
        try
        {
            do
            {
                await Stream.ReadExactlyAsync(header).AsTask().WaitAsync(readTimeout);
                var part = new byte[BinaryPrimitives.ReadUInt16BigEndian(header) - 4];
                await Stream.ReadExactlyAsync(part).AsTask().WaitAsync(readTimeout);
                body.AddRange(part);
            }
            while (header[4] != header[5]);
        }
        catch (IOException)
        {
            return null;
        }
        return (BinaryPrimitives.ReadUInt16BigEndian(header.AsSpan(2)), [.. body]);
    }
}
