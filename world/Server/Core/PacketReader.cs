using System.Buffers.Binary;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>Cuts what a client sends into packets and trusts none of it.</summary>
sealed class PacketReader(Stream stream)
{
    /// <summary>Clients count the length of a packet in a signed number, so they can't send longer ones.</summary>
    const int MaxLength = short.MaxValue - 2;

    readonly byte[] head = new byte[6];
    int? last;

    /// <returns>Null when the client has gone.</returns>
    /// <exception cref="BrokenMessageException">No client of ours sends this.</exception>
    public async ValueTask<Packet?> Read()
    {
        if (await stream.ReadAtLeastAsync(head, head.Length, throwOnEndOfStream: false) < head.Length) return null;
        int length = BinaryPrimitives.ReadUInt16BigEndian(head);
        int number = BinaryPrimitives.ReadUInt16BigEndian(head.AsSpan(2));
        int id = BinaryPrimitives.ReadUInt16BigEndian(head.AsSpan(4));
        if (length is < 4 or > MaxLength) throw new BrokenMessageException($"a packet says that its length is {length}");
        // The count goes on from one connection to the next, so that the first number may be any.
        if (last is { } before && number != (ushort)(before + 1))
            throw new BrokenMessageException($"packet {number} follows packet {before}");
        last = number;
        var body = new byte[length - 4];
        return await stream.ReadAtLeastAsync(body, body.Length, throwOnEndOfStream: false) < body.Length ? null : new Packet(id, body);
    }
}
