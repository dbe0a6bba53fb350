using CusProtobuf;

namespace Vorn.Net;

/// <summary>A message received from the server.</summary>
public readonly struct PackageForReceive(EProtocol protoID, byte[] byteArray)
{
    public EProtocol ProtoID => protoID;

    public byte[] byteArray { get; } = byteArray;
}
