/*
 * Lays out a message as the game receives it: Of cuts the body into parts, and Part puts a
 * six-byte header with big-endian numbers before each.
 */
using System.Buffers.Binary;

namespace Vorn.Game.Tests;

/// <summary>Builds server-to-client packets.</summary>
static class Packet
{
    /// <param name="parts">The length of each part except the last.</param>
    public static byte[] Of(int id, byte[] body, params int[] parts)
    {
        var packet = new List<byte>();
        var start = 0;
        for (var i = 0; i <= parts.Length; i++)
        {
            // The last part takes what remains: a five-byte body with parts [2] gives 0..2 and
            // 2..5. Without parts, the whole body is part 1 of 1.
            var end = i < parts.Length ? start + parts[i] : body.Length;
            packet.AddRange(Part(id, parts.Length + 1, i + 1, body[start..end]));
            start = end;
        }
        return [.. packet];
    }

    public static byte[] Part(int id, int count, int index, params byte[] body)
    {
        var packet = new byte[6 + body.Length];
        // The length leaves out its own two bytes.
        BinaryPrimitives.WriteUInt16BigEndian(packet, (ushort)(body.Length + 4));
        BinaryPrimitives.WriteUInt16BigEndian(packet.AsSpan(2), (ushort)id);
        packet[4] = (byte)count;
        packet[5] = (byte)index;
        body.CopyTo(packet, 6);
        return packet;
    }
}
