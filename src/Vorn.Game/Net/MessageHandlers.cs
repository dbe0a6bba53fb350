using CusProtobuf;
using Vorn.Core;

namespace Vorn.Net;

/// <summary>Message handlers that are registered and removed together. Registering twice has no further effect.</summary>
sealed class MessageHandlers(params (EProtocol Id, BaseDelegate<int, byte[]> Handler)[] handlers)
{
    public void Register()
    {
        Remove();
        foreach (var (id, handler) in handlers) NetworkEventManager.Instance.RegisterEventHandler(id, handler);
    }

    public void Remove()
    {
        foreach (var (id, handler) in handlers) NetworkEventManager.Instance.RemoveEventHandler(id, handler);
    }
}
