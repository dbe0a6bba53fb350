using System.Diagnostics;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>Caches the network state and refreshes it only after the OS reports a change.</summary>
sealed class NetworkWatch
{
    State? state;

    public NetworkWatch() => NetworkChange.NetworkAddressChanged += (_, _) => Volatile.Write(ref state, null);

    public NetworkKind Kind => Current.Kind;

    public string Address => Current.Address;

    State Current
    {
        get
        {
            if (Volatile.Read(ref state) is { } cached) return cached;
            var queried = Query();
            Volatile.Write(ref state, queried);
            return queried;
        }
    }

    static State Query()
    {
        var best = new State(NetworkKind.None, "");
        foreach (var adapter in NetworkInterface.GetAllNetworkInterfaces())
        {
            var type = adapter.NetworkInterfaceType;
            if (type == NetworkInterfaceType.Loopback || adapter.OperationalStatus == OperationalStatus.Down) continue;
            var addresses = adapter.GetIPProperties().UnicastAddresses.Select(static entry => entry.Address)
                .Where(static address => !address.IsIPv6LinkLocal).ToArray();
            if (addresses.Length == 0 || best.Kind == NetworkKind.Local) continue;
            var mobile = type is NetworkInterfaceType.Ppp or NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2;
            var first = Array.Find(addresses, static address => address.AddressFamily == AddressFamily.InterNetwork);
            best = new State(mobile ? NetworkKind.Other : NetworkKind.Local, first?.ToString() ?? "");
        }
        return best;
    }

    sealed record State(NetworkKind Kind, string Address);
}
