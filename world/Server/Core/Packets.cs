using System.Buffers.Binary;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>One message of a client, still encoded.</summary>
readonly record struct Packet(int Id, byte[] Body);

/// <summary>Frames what goes to clients. All numbers in both directions are big-endian.</summary>
static class Packets
{
    const int HeadLength = 6;
    const int MaxPart = ushort.MaxValue - 4;

    // A message travels under the id that has the name of its class.
    static readonly Dictionary<string, int> ids = Enum.GetValues<EProtocol>().ToDictionary(id => id.ToString(), id => (int)id);

    public static int IdOf(MessageType type) =>
        ids.TryGetValue(type.Name, out var id) ? id : throw new ArgumentException($"{type} has no id of its own");

    /// <summary>Packs a message once for any number of clients. A large one travels in several parts.</summary>
    public static byte[] Pack(Message message) => Pack(IdOf(message.MessageType), MessageCodec.Encode(message));

    public static byte[] Pack(int id, ReadOnlySpan<byte> body)
    {
        var parts = Math.Max(1, (body.Length + MaxPart - 1) / MaxPart);
        var packets = new byte[parts * HeadLength + body.Length];
        var to = packets.AsSpan();
        for (var part = 1; part <= parts; part++)
        {
            var length = Math.Min(body.Length, MaxPart);
            BinaryPrimitives.WriteUInt16BigEndian(to, (ushort)(length + 4));
            BinaryPrimitives.WriteUInt16BigEndian(to[2..], (ushort)id);
            to[4] = (byte)parts;
            to[5] = (byte)part;
            body[..length].CopyTo(to[HeadLength..]);
            body = body[length..];
            to = to[(HeadLength + length)..];
        }
        return packets;
    }
}
