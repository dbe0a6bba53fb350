using System.Net;
using System.Net.Sockets;

namespace Vorn.Net;

public static class SocketCreator
{
    /// <summary>Blocks on DNS resolution and uses the first address.</summary>
    public static (Socket? Socket, IPAddress? Address) CreateSocket(string domainName)
    {
        var addresses = Dns.GetHostAddresses(domainName);
        return addresses.Length == 0 ? default : Create(addresses[0]);
    }

    public static (Socket Socket, IPAddress Address) CreateSocketByIPAddr(string ipAddr) => Create(IPAddress.Parse(ipAddr));

    // Nagle's algorithm is disabled: most packets are small and latency-sensitive.
    static (Socket, IPAddress) Create(IPAddress address) =>
        (new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true }, address);
}
