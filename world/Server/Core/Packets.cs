using System.Buffers.Binary;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>A message from a client, not yet decoded.</summary>
readonly record struct Packet(int Id, byte[] Body);

/// <summary>Frames outgoing messages. Header fields are big-endian in both directions.</summary>
static class Packets
{
    const int HeaderLength = 6;
    const int MaxPartLength = ushort.MaxValue - 4;

    // A message's id is the EProtocol value with the same name as its class.
    // Only the pick-up messages differ: PickUpItemReq is the id of PickUpReq, and so on.
    static readonly Dictionary<string, int> ids = Enum.GetValues<EProtocol>()
        .ToDictionary(id => id.ToString().Replace("PickUpItem", "PickUp", StringComparison.Ordinal), id => (int)id);

    public static int IdOf(MessageType type) =>
        TryGetId(type, out var id) ? id : throw new ArgumentException($"{type} has no id of its own");

    /// <returns>False for records and table rows.</returns>
    public static bool TryGetId(MessageType type, out int id) => ids.TryGetValue(type.Name, out id);

    /// <summary>Encodes and frames a message, splitting a large one into parts. The result can go to many clients.</summary>
    public static byte[] Pack(Message message) => Pack(IdOf(message.MessageType), MessageCodec.Encode(message));

    public static byte[] Pack(int id, ReadOnlySpan<byte> body)
    {
        var parts = Math.Max(1, (body.Length + MaxPartLength - 1) / MaxPartLength);
        var packets = new byte[parts * HeaderLength + body.Length];
        var to = packets.AsSpan();
        for (var part = 1; part <= parts; part++)
        {
            var length = Math.Min(body.Length, MaxPartLength);
            BinaryPrimitives.WriteUInt16BigEndian(to, (ushort)(length + 4));
            BinaryPrimitives.WriteUInt16BigEndian(to[2..], (ushort)id);
            to[4] = (byte)parts;
            to[5] = (byte)part;
            body[..length].CopyTo(to[HeaderLength..]);
            body = body[length..];
            to = to[(HeaderLength + length)..];
        }
        return packets;
    }
}
