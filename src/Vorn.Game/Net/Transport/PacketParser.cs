using System.Buffers.Binary;
using Vorn.Core;

namespace Vorn.Net;

/// <summary>What the parser expects next.</summary>
public enum ProtoState
{
    head,
    body,
    close,
}

/// <summary>
/// Splits the server's byte stream into messages, however the network has fragmented it. A message spans one or more
/// packets. Packet layout: length of the rest (2 bytes), message id (2 bytes), part count (1 byte), 1-based part index
/// (1 byte), part data. Numbers are big-endian.
/// </summary>
/// <param name="received">Called with the id and body of each complete message.</param>
sealed class PacketParser(BodyPool bodies, BaseDelegate<int, byte[]> received)
{
    const int HeadLength = 6;

    readonly byte[] headBuffer = new byte[HeadLength];
    ProtoState protoState;
    BodyBufCombiner bodyBufCombiner;
    int protoID, bodyLength;

    /// <summary>Bytes of the current header or part read so far.</summary>
    int offset;

    public bool IsClosed => protoState == ProtoState.close;

    /// <exception cref="InvalidDataException">A packet is malformed; the rest of the stream is unreadable.</exception>
    public void Read(ReadOnlySpan<byte> data)
    {
        while (protoState switch
        {
            ProtoState.head => ReadHead(ref data),
            ProtoState.body => ReadBody(ref data),
            _ => false,
        }) { }
    }

    /// <summary>All further input is ignored.</summary>
    public void Close() => protoState = ProtoState.close;

    /// <returns>True once the header is complete.</returns>
    bool ReadHead(ref ReadOnlySpan<byte> data)
    {
        var taken = Take(ref data, HeadLength - offset);
        taken.CopyTo(headBuffer.AsSpan(offset));
        offset += taken.Length;
        if (offset < HeadLength) return false;

        offset = 0;
        bodyLength = BinaryPrimitives.ReadUInt16BigEndian(headBuffer) - 4;
        if (bodyLength < 0) throw new InvalidDataException("a packet is shorter than its header");
        protoID = BinaryPrimitives.ReadUInt16BigEndian(headBuffer.AsSpan(2));
        int packCount = headBuffer[4], packIndex = headBuffer[5];
        if (packIndex == 1) bodyBufCombiner = new BodyBufCombiner(bodies.Rent(bodyLength), packCount);
        else bodyBufCombiner.Add(bodyLength, packIndex);
        protoState = ProtoState.body;
        return true;
    }

    bool ReadBody(ref ReadOnlySpan<byte> data)
    {
        var taken = Take(ref data, bodyLength - offset);
        bodyBufCombiner.WriteBytes(taken, offset);
        offset += taken.Length;
        if (offset < bodyLength) return false;

        offset = 0;
        protoState = ProtoState.head;
        if (!bodyBufCombiner.IsAllPkgsComplete()) return true;
        var body = bodyBufCombiner.OutputData;
        // Reset, so that later parts without a first part are ignored.
        bodyBufCombiner = default;
        received(protoID, body);
        return true;
    }

    static ReadOnlySpan<byte> Take(ref ReadOnlySpan<byte> data, int count)
    {
        var taken = data[..Math.Min(count, data.Length)];
        data = data[taken.Length..];
        return taken;
    }
}
