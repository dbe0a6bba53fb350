using System.Buffers.Binary;
using CusProtobuf;

namespace Vorn.Net;

/// <summary>
/// A message to the server. Packet layout: length of the rest (2 bytes), sequence number (2 bytes), message id (2 bytes),
/// body. Numbers are big-endian.
/// </summary>
public struct PackageForSend(int protoID, byte[]? contentByte = null)
{
    const int HeadLength = 6;

    /// <summary>The server reads the packet length as a signed 16-bit number.</summary>
    internal const int MaxBodyLength = short.MaxValue - HeadLength;

    public PackageForSend(EProtocol protoID, byte[]? contentByte = null) : this((int)protoID, contentByte) { }

    /// <summary>The sequence number.</summary>
    public ushort index { get; private set; }

    public readonly int ProtoID => protoID;

    public readonly byte[]? ContentByte => contentByte;

    public readonly int TotalPackageLength => HeadLength + (contentByte?.Length ?? 0);

    /// <summary>In native byte order, as are <see cref="IndexByte"/> and <see cref="MsgIDByte"/>.</summary>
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
