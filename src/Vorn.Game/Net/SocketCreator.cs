using System.Net;
using System.Net.Sockets;

namespace Vorn.Net;

public static class SocketCreator
{
    /// <summary>Blocks until the name is resolved; its first address counts.</summary>
    public static (Socket? Socket, IPAddress? Address) CreateSocket(string domainName)
    {
        var addresses = Dns.GetHostAddresses(domainName);
        return addresses.Length == 0 ? default : Create(addresses[0]);
    }

    public static (Socket Socket, IPAddress Address) CreateSocketByIPAddr(string ipAddr) => Create(IPAddress.Parse(ipAddr));

    // Most packets are small and of use only at once, so none waits for the next.
    static (Socket, IPAddress) Create(IPAddress address) =>
        (new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true }, address);
}
