using System.Buffers.Binary;
using CusProtobuf;

namespace Vorn.Net;

/// <summary>
/// A message to the server. Its packet: 2 bytes length of all that follows, 2 bytes sequence number, 2 bytes message id,
/// each with the high byte first, and the body.
/// </summary>
public struct PackageForSend(int protoID, byte[]? contentByte = null)
{
    const int HeadLength = 6;

    /// <summary>The server takes the length of a packet for a signed 16-bit number.</summary>
    internal const int MaxBodyLength = short.MaxValue - HeadLength;

    public PackageForSend(EProtocol protoID, byte[]? contentByte = null) : this((int)protoID, contentByte) { }

    /// <summary>The sequence number.</summary>
    public ushort index { get; private set; }

    public readonly int ProtoID => protoID;

    public readonly byte[]? ContentByte => contentByte;

    public readonly int TotalPackageLength => HeadLength + (contentByte?.Length ?? 0);

    /// <summary>This and the next two have the machine's byte order.</summary>
    public readonly byte[] LengthByte => TypeConvert.UInt16ToBytes(Length);

    public readonly byte[] IndexByte => TypeConvert.UInt16ToBytes(index);

    public readonly byte[] MsgIDByte => TypeConvert.UInt16ToBytes((ushort)protoID);

    readonly ushort Length => (ushort)(TotalPackageLength - sizeof(ushort));

    public void SetIndex(ushort index) => this.index = index;

    public readonly byte[] GetBytesForSend()
    {
        var packet = new byte[TotalPackageLength];
        WriteLengthByte(packet);
        WriteIndexByte(packet);
        WriteMessageIDByte(packet);
        WriteContentByte(packet);
        return packet;
    }

    public readonly void WriteLengthByte(byte[] packet) => BinaryPrimitives.WriteUInt16BigEndian(packet, Length);

    public readonly void WriteIndexByte(byte[] packet) => BinaryPrimitives.WriteUInt16BigEndian(packet.AsSpan(2), index);

    public readonly void WriteMessageIDByte(byte[] packet) =>
        BinaryPrimitives.WriteUInt16BigEndian(packet.AsSpan(4), (ushort)protoID);

    public readonly void WriteContentByte(byte[] packet) => contentByte?.CopyTo(packet, HeadLength);
}
