using System.Buffers.Binary;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>
/// A game server with one account: accepts sign-ins and reconnects, replies to heartbeats and sends continuous traffic. Each
/// message ends with its sequence number, encoded as an unknown field.
/// </summary>
/// <param name="arrived">Receives the id and sequence number of each message that the client has fully read.</param>
/// <param name="reportFault">Receives a description of each protocol violation.</param>
sealed class SimulatedServer(SimulatedNetwork network, Random random, Action<EProtocol, int> arrived, Action<string> reportFault)
{
    public const long Role = 4_000_000_000_001;

    /// <summary>Ids of the background traffic; most are unknown to the game.</summary>
    static readonly EProtocol[] TrafficIds =
        [(EProtocol)60_001, (EProtocol)60_002, (EProtocol)60_003, EProtocol.SyncActorDamageRsp];

    string? session;
    int nextNumber;

    /// <summary>Every message id that this server sends.</summary>
    public static IEnumerable<EProtocol> Ids =>
        [.. TrafficIds, EProtocol.HeartbeatRsp, EProtocol.AuthRsp, EProtocol.EnterGameRsp, EProtocol.ReconnectRsp];

    /// <summary>The link that most recently received a packet.</summary>
    public SimulatedLink? Link { get; private set; }

    /// <summary>The client has signed in or resumed its session on <see cref="Link"/>.</summary>
    public bool HasSession { get; private set; }

    public int SignIns { get; private set; }

    /// <summary>How many out of ten messages are corrupt or report an error.</summary>
    public int FaultsPerTen { get; set; }

    public bool SendsTraffic { get; set; } = true;

    bool ShouldMisbehave => random.Next(10) < FaultsPerTen;

    public void Accept(SimulatedLink link)
    {
        var lastIndex = -1;
        link.Sent = packet =>
        {
            if (link != Link) HasSession = false;
            Link = link;
            HandlePacket(link, packet, ref lastIndex);
        };
        KeepSending(link);
    }

    void HandlePacket(SimulatedLink link, byte[] packet, ref int lastIndex)
    {
        int length = BinaryPrimitives.ReadUInt16BigEndian(packet), index = BinaryPrimitives.ReadUInt16BigEndian(packet.AsSpan(2));
        if (length != packet.Length - 2) reportFault($"a packet of {packet.Length} bytes has the length {length}");
        if (lastIndex >= 0 && index != (ushort)(lastIndex + 1)) reportFault($"packet {index} follows {lastIndex}");
        lastIndex = index;
        var body = packet.AsSpan(6);
        switch ((EProtocol)BinaryPrimitives.ReadUInt16BigEndian(packet.AsSpan(4)))
        {
            case EProtocol.HeartbeatReq:
                var reply = new HeartbeatRsp { timestamp = MessageCodec.Decode<HeartbeatReq>(body).timestamp };
                for (var times = random.Next(1, 3); times > 0; times--) Send(link, EProtocol.HeartbeatRsp, reply);
                break;
            case EProtocol.AuthReq:
                SignIns++;
                session = $"session {SignIns}";
                HasSession = true;
                var role = new AuthRoleInfo { id = Role, nick = "Mira" };
                Send(link, EProtocol.AuthRsp, new AuthRsp { session = session, rolelist = { role } });
                Send(link, EProtocol.EnterGameRsp, new EnterGameRsp { playerId = Role });
                break;
            case EProtocol.ReconnectReq:
                Resume(link, MessageCodec.Decode<ReconnectReq>(body).session);
                break;
        }
    }

    void Resume(SimulatedLink link, string? requestedSession)
    {
        var response = new ReconnectRsp { playerId = Role };
        if (requestedSession != session || session == null) response.errCode = 1;
        else if (ShouldMisbehave) response.errCode = 3;
        HasSession = response.errCode == 0;
        Send(link, EProtocol.ReconnectRsp, response);
    }

    void KeepSending(SimulatedLink link)
    {
        if (!link.IsAlive) return;
        if (SendsTraffic) SendBurst(link);
        network.After(random.NextDouble(), () => KeepSending(link));
    }

    void SendBurst(SimulatedLink link)
    {
        // Occasionally send more than the game can handle in one frame.
        for (var left = random.Next(random.Next(20) == 0 ? 300 : 6); left > 0 && link.IsAlive; left--)
        {
            Send(link, TrafficIds[random.Next(TrafficIds.Length)], new ErrorMsgRsp { errCode = random.Next() });
        }
        if (!ShouldMisbehave) return;
        // The last part of a message whose earlier parts were never sent.
        link.Write(Packet.Part(60_001, 3, 3, 1, 2, 3));
        if (random.Next(20) > 0) return;
        // An invalid header: the client cannot read anything after it.
        link.Write([0, 3, 1, 1, 1, 1]);
        link.IsMute = true;
    }

    void Send(SimulatedLink link, EProtocol id, Message message)
    {
        if (!link.IsAlive || link.IsMute) return;
        var number = nextNumber++;
        // Sometimes add an invalid field.
        byte[] invalidField = ShouldMisbehave && id is not (EProtocol.AuthRsp or EProtocol.EnterGameRsp) ? [15] : [];
        // The sequence number is a fixed 32-bit field with tag 1000.
        byte[] body = [.. MessageCodec.Encode(message), .. invalidField, 0xC5, 0x3E, .. BitConverter.GetBytes(number)];
        link.Write(random.Next(5) > 0 ? Packet.Of((int)id, body) : Packet.Of((int)id, body, random.Next(body.Length / 2), 0));
        link.MarkEnd(() => arrived(id, number));
    }
}
