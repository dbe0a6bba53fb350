using Vorn.Core;

namespace Vorn.Net;

public sealed class NetworkManager
{
    public static NetworkManager Instance => Shared.Of<NetworkManager>();

    public void Init() { }

    public void Update() { }

    public void Disconnect() { }

    public void Destroy() => Shared.Forget<NetworkManager>();
}
