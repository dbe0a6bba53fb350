using Vorn.Core;

namespace Vorn.Net;

public sealed class NetworkStateManager
{
    public static NetworkStateManager Instance => Shared.Of<NetworkStateManager>();

    public void Init() { }

    public void Update() { }

    public void TryReconnect() { }

    public void Destroy() => Shared.Forget<NetworkStateManager>();
}
