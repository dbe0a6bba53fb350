using System.Buffers.Binary;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>Splits a client's untrusted byte stream into packets.</summary>
sealed class PacketReader(Stream stream)
{
    /// <summary>Clients store the packet length in a signed 16-bit integer, so they can't send longer packets.</summary>
    const int MaxLength = short.MaxValue - 2;

    readonly byte[] header = new byte[6];
    int? lastNumber;

    /// <returns>Null when the client has disconnected.</returns>
    /// <exception cref="BrokenMessageException">The length or sequence number is invalid.</exception>
    public async ValueTask<Packet?> Read()
    {
        if (await stream.ReadAtLeastAsync(header, header.Length, throwOnEndOfStream: false) < header.Length) return null;
        int length = BinaryPrimitives.ReadUInt16BigEndian(header);
        int number = BinaryPrimitives.ReadUInt16BigEndian(header.AsSpan(2));
        int id = BinaryPrimitives.ReadUInt16BigEndian(header.AsSpan(4));
        if (length is < 4 or > MaxLength) throw new BrokenMessageException($"a packet's length is {length}");
        // The client's sequence continues across connections, so the first packet may have any number.
        if (lastNumber is { } before && number != (ushort)(before + 1))
            throw new BrokenMessageException($"packet {number} follows packet {before}");
        lastNumber = number;
        var body = new byte[length - 4];
        var received = await stream.ReadAtLeastAsync(body, body.Length, throwOnEndOfStream: false);
        return received < body.Length ? null : new Packet(id, body);
    }
}
