using CusProtobuf;

namespace Vorn.Net;

/// <summary>Messages that put the player into a place anew.</summary>
public static class KeyProto
{
    public static bool IsKeyProto(int id) => (EProtocol)id is EProtocol.TransferSceneRsp or EProtocol.ReconnectRsp;
}
