using System.Diagnostics;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <param name="files">Keep the device's id.</param>
/// <param name="serversAreHere">The game's servers run on this machine, so that no network is needed to reach them.</param>
/// <param name="locale">The user's language, such as "zh-CN"; none takes it from the environment.</param>
public sealed class DesktopDevice(IFileStore files, bool serversAreHere = false, string? locale = null) : Device
{
    const string IdFile = "device-id";

    static readonly Dictionary<string, DeviceLanguage> Languages = new()
    {
        ["ar"] = DeviceLanguage.Arabic,
        ["en"] = DeviceLanguage.English,
        ["id"] = DeviceLanguage.Indonesian,
        ["ja"] = DeviceLanguage.Japanese,
        ["ko"] = DeviceLanguage.Korean,
        ["ru"] = DeviceLanguage.Russian,
        ["th"] = DeviceLanguage.Thai,
        ["vi"] = DeviceLanguage.Vietnamese,
    };

    // Made when it is first asked: it takes longer than a frame.
    readonly Lazy<NetworkWatch> network = new();
    readonly Lazy<string> id = new(() => ReadId(files));

    public override string Id => id.Value;

    public override string Model { get; } = $"PC, {Environment.ProcessorCount} x {RuntimeInformation.OSArchitecture}";

    public override string SystemName => RuntimeInformation.OSDescription;

    public override DeviceLanguage Language { get; } = ToLanguage(locale ?? FindLocale());

    public override NetworkKind Network => network.Value.Kind switch
    {
        NetworkKind.None when serversAreHere => NetworkKind.Local,
        var kind => kind,
    };

    public override string Address => network.Value.Address;

    public override int MemorySize => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public override int FreeMemory
    {
        get
        {
            // As of the last collection, which is when the answer matters.
            var memory = GC.GetGCMemoryInfo();
            return (int)((memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes) >> 20);
        }
    }

    internal static DeviceLanguage ToLanguage(string locale)
    {
        var parts = locale.Split('.')[0].Split('-', '_');
        if (parts[0] != "zh") return Languages.GetValueOrDefault(parts[0]);
        if (parts.Length == 1) return DeviceLanguage.Chinese;
        return parts[1] is "TW" or "HK" or "MO" or "Hant" ? DeviceLanguage.ChineseTraditional : DeviceLanguage.ChineseSimplified;
    }

    protected override void Open(Uri address)
    {
        // Outside Windows the address is an argument of its own. There is no command line that it could be a part of.
        var start = OperatingSystem.IsWindows()
            ? new ProcessStartInfo(address.AbsoluteUri) { UseShellExecute = true }
            : new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open") { ArgumentList = { address.AbsoluteUri } };
        using var browser = Process.Start(start);
    }

    static string FindLocale() => new[] { "LC_ALL", "LC_MESSAGES", "LANG" }
        .Select(Environment.GetEnvironmentVariable).FirstOrDefault(static value => !string.IsNullOrEmpty(value)) ?? "";

    static string ReadId(IFileStore files)
    {
        if (files.Read(IdFile) is { Length: > 0 } kept) return Utf8Text.Decode(kept);
        var made = Guid.NewGuid().ToString("N");
        files.Write(IdFile, System.Text.Encoding.UTF8.GetBytes(made));
        return made;
    }
}

/// <summary>Looks at the network again only when the system tells of a change, so that asking costs nothing.</summary>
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
            if (Volatile.Read(ref state) is { } known) return known;
            var seen = Look();
            Volatile.Write(ref state, seen);
            return seen;
        }
    }

    static State Look()
    {
        var best = new State(NetworkKind.None, "");
        foreach (var card in NetworkInterface.GetAllNetworkInterfaces())
        {
            var type = card.NetworkInterfaceType;
            if (type == NetworkInterfaceType.Loopback || card.OperationalStatus == OperationalStatus.Down) continue;
            var addresses = card.GetIPProperties().UnicastAddresses.Select(static entry => entry.Address)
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
