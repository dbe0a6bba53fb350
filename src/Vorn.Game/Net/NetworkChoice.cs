namespace Vorn.Net;

/// <summary>The network that the game's connections go through. A test puts a simulated one here before the first.</summary>
sealed class NetworkChoice
{
    public INetwork Network { get; set; } = new SocketNetwork();
}
