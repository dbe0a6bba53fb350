using CusProtobuf;

namespace Vorn.Net;

/// <summary>Identifies the messages that make the player enter or re-enter a scene.</summary>
public static class KeyProto
{
    public static bool IsKeyProto(int id) => (EProtocol)id is EProtocol.TransferSceneRsp or EProtocol.ReconnectRsp;
}
