#pragma warning disable IDE0060
using Vorn.Core;

namespace Vorn.Net;

public sealed class NetworkEventManager
{
    public static NetworkEventManager Instance => Shared.Of<NetworkEventManager>();

    public void RegisterEventHandler(int id, BaseDelegate<int, byte[]> handler) { }

    public void RemoveEventHandler(int id, BaseDelegate<int, byte[]> handler) { }

    public void Reset() { }

    public void ResetLuaEvent() { }

    public void Destory() => Shared.Forget<NetworkEventManager>(); // sic
}
