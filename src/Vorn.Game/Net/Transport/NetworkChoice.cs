namespace Vorn.Net;

/// <summary>Holds the transport for the game's connections. Tests set a simulated network before the first connect.</summary>
sealed class NetworkChoice
{
    public INetwork Network { get; set; } = new SocketNetwork();
}
