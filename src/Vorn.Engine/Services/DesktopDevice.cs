using System.Diagnostics;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <param name="files">Where the device id is stored.</param>
/// <param name="localServers">The game's servers run on this machine, so it never counts as offline.</param>
/// <param name="locale">The user's locale, such as "zh-CN"; null reads it from the environment.</param>
public sealed class DesktopDevice(IFileStore files, bool localServers = false, string? locale = null) : Device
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

    // Lazy, because creating it takes longer than a frame.
    readonly Lazy<NetworkWatch> network = new();
    readonly Lazy<string> id = new(() => ReadId(files));

    public override string Id => id.Value;

    public override string Model { get; } = $"PC, {Environment.ProcessorCount} x {RuntimeInformation.OSArchitecture}";

    public override string SystemName => RuntimeInformation.OSDescription;

    public override DeviceLanguage Language { get; } = ToLanguage(locale ?? FindLocale());

    public override NetworkKind Network => network.Value.Kind switch
    {
        NetworkKind.None when localServers => NetworkKind.Local,
        var kind => kind,
    };

    public override string Address => network.Value.Address;

    public override int MemorySize => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public override int FreeMemory
    {
        get
        {
            // As of the last garbage collection, which is when the value matters.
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
        // Outside Windows the URL is passed as a separate argument, so no shell ever parses it.
        var start = OperatingSystem.IsWindows()
            ? new ProcessStartInfo(address.AbsoluteUri) { UseShellExecute = true }
            : new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open") { ArgumentList = { address.AbsoluteUri } };
        using var browser = Process.Start(start);
    }

    static string FindLocale() => new[] { "LC_ALL", "LC_MESSAGES", "LANG" }
        .Select(Environment.GetEnvironmentVariable).FirstOrDefault(static value => !string.IsNullOrEmpty(value)) ?? "";

    static string ReadId(IFileStore files)
    {
        if (files.Read(IdFile) is { Length: > 0 } stored) return Utf8Text.Decode(stored);
        var newId = Guid.NewGuid().ToString("N");
        files.Write(IdFile, System.Text.Encoding.UTF8.GetBytes(newId));
        return newId;
    }
}
