using System.Buffers.Binary;
using Vorn.Core;

namespace Vorn.Net;

/// <summary>What a parser reads next.</summary>
public enum ProtoState
{
    head,
    body,
    close,
}

/// <summary>
/// Cuts what a server sends back into messages, however the network has split or joined it. A message comes in one packet
/// or in several. A packet: 2 bytes length of all that follows, 2 bytes message id, 1 byte count of parts, 1 byte index of
/// this part from 1, and the part; numbers have their high byte first.
/// </summary>
/// <param name="received">Gets the id and the body of each message.</param>
sealed class PacketParser(BodyPool bodies, BaseDelegate<int, byte[]> received)
{
    const int HeadLength = 6;

    readonly byte[] headBuffer = new byte[HeadLength];
    ProtoState protoState;
    BodyBufCombiner bodyBufCombiner;
    int protoID, bodyLength;

    /// <summary>Bytes of the current head or part that were read.</summary>
    int offset;

    public bool IsClosed => protoState == ProtoState.close;

    /// <exception cref="InvalidDataException">No packet begins like this, so nothing after it can be read either.</exception>
    public void Read(ReadOnlySpan<byte> data)
    {
        while (protoState switch
        {
            ProtoState.head => ReadHead(ref data),
            ProtoState.body => ReadBody(ref data),
            _ => false,
        }) { }
    }

    /// <summary>Whatever still comes is read over.</summary>
    public void Close() => protoState = ProtoState.close;

    /// <returns>Whether it is complete.</returns>
    bool ReadHead(ref ReadOnlySpan<byte> data)
    {
        var taken = Take(ref data, HeadLength - offset);
        taken.CopyTo(headBuffer.AsSpan(offset));
        offset += taken.Length;
        if (offset < HeadLength) return false;

        offset = 0;
        bodyLength = BinaryPrimitives.ReadUInt16BigEndian(headBuffer) - 4;
        if (bodyLength < 0) throw new InvalidDataException("a packet is shorter than its head");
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
        // Whatever part comes next without a first one belongs to nothing.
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
