using System.Buffers.Binary;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>
/// A game server that knows one account: it takes a sign-in or a resumption, answers heart-beats and talks without end. Each
/// message ends with its number, as a field that its class doesn't know.
/// </summary>
/// <param name="arrived">Gets the id and the number of each message that the client has read to its end.</param>
/// <param name="find">Gets what is wrong.</param>
sealed class SimulatedServer(SimulatedNetwork network, Random random, Action<EProtocol, int> arrived, Action<string> find)
{
    public const long Role = 4_000_000_000_001;

    /// <summary>What it says all the time; most of it is nothing that the game knows.</summary>
    static readonly EProtocol[] Talk = [(EProtocol)60_001, (EProtocol)60_002, (EProtocol)60_003, EProtocol.SyncActorDamageRsp];

    string? session;
    int numbers;

    /// <summary>Of all that it ever sends.</summary>
    public static IEnumerable<EProtocol> Ids =>
        [.. Talk, EProtocol.HeartbeatRsp, EProtocol.AuthRsp, EProtocol.EnterGameRsp, EProtocol.ReconnectRsp];

    /// <summary>The link on which something was heard last.</summary>
    public SimulatedLink? Link { get; private set; }

    /// <summary>The client has signed in or resumed its session on that link.</summary>
    public bool IsTaken { get; private set; }

    public int SignIns { get; private set; }

    /// <summary>Of ten things that it sends or answers, how many are nonsense.</summary>
    public int Madness { get; set; }

    public bool IsTalking { get; set; } = true;

    bool IsMad => random.Next(10) < Madness;

    public void Accept(SimulatedLink link)
    {
        var lastIndex = -1;
        link.Sent = packet =>
        {
            if (link != Link) IsTaken = false;
            Link = link;
            Take(link, packet, ref lastIndex);
        };
        KeepTalking(link);
    }

    void Take(SimulatedLink link, byte[] packet, ref int lastIndex)
    {
        int length = BinaryPrimitives.ReadUInt16BigEndian(packet), index = BinaryPrimitives.ReadUInt16BigEndian(packet.AsSpan(2));
        if (length != packet.Length - 2) find($"a packet of {packet.Length} bytes has the length {length}");
        if (lastIndex >= 0 && index != (ushort)(lastIndex + 1)) find($"packet {index} follows {lastIndex}");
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
                IsTaken = true;
                var role = new AuthRoleInfo { id = Role, nick = "Mira" };
                Send(link, EProtocol.AuthRsp, new AuthRsp { session = session, rolelist = { role } });
                Send(link, EProtocol.EnterGameRsp, new EnterGameRsp { playerId = Role });
                break;
            case EProtocol.ReconnectReq:
                Resume(link, MessageCodec.Decode<ReconnectReq>(body).session);
                break;
        }
    }

    void Resume(SimulatedLink link, string? asked)
    {
        var answer = new ReconnectRsp { playerId = Role };
        if (asked != session || session == null) answer.errCode = 1;
        else if (IsMad) answer.errCode = 3;
        IsTaken = answer.errCode == 0;
        Send(link, EProtocol.ReconnectRsp, answer);
    }

    void KeepTalking(SimulatedLink link)
    {
        if (!link.IsAlive) return;
        if (IsTalking) SayMuch(link);
        network.After(random.NextDouble(), () => KeepTalking(link));
    }

    void SayMuch(SimulatedLink link)
    {
        // Seldom more than the game can take in a frame.
        for (var left = random.Next(random.Next(20) == 0 ? 300 : 6); left > 0 && link.IsAlive; left--)
        {
            Send(link, Talk[random.Next(Talk.Length)], new ErrorMsgRsp { errCode = random.Next() });
        }
        if (!IsMad) return;
        // The end of a message whose beginning nobody has seen.
        link.Write(Packet.Part(60_001, 3, 3, 1, 2, 3));
        if (random.Next(20) > 0) return;
        // No packet begins like this, and whatever came after it would be lost.
        link.Write([0, 3, 1, 1, 1, 1]);
        link.IsMute = true;
    }

    void Send(SimulatedLink link, EProtocol id, Message message)
    {
        if (!link.IsAlive || link.IsMute) return;
        var number = numbers++;
        // Now and then a field that no message can have.
        byte[] nonsense = IsMad && id is not (EProtocol.AuthRsp or EProtocol.EnterGameRsp) ? [15] : [];
        // The number is a field of 32 bits with the tag 1000.
        byte[] body = [.. MessageCodec.Encode(message), .. nonsense, 0xC5, 0x3E, .. BitConverter.GetBytes(number)];
        link.Write(random.Next(5) > 0 ? Packet.Of((int)id, body) : Packet.Of((int)id, body, random.Next(body.Length / 2), 0));
        link.MarkEnd(() => arrived(id, number));
    }
}
