namespace Vorn.Engine;

/// <summary>Configures an app with real disk, network, device and shell services.</summary>
public sealed record DesktopServices
{
    /// <summary>Root folder for everything the app writes.</summary>
    public required string Home { get; init; }

    /// <summary>A folder or zip file; null if the app needs no package.</summary>
    public string? Package { get; init; }

    public Installation Installation { get; init; } = new();

    public IFileDialogs? Dialogs { get; init; }

    /// <summary>The game's servers run on this machine, so it never counts as offline.</summary>
    public bool LocalServers { get; init; }

    /// <summary>The user's locale, such as "zh-CN"; null reads it from the environment.</summary>
    public string? Locale { get; init; }

    public AppSetup AddTo(AppSetup setup)
    {
        var settings = new DiskFiles($"{Home}/settings");
        return setup with
        {
            Workers = TaskScheduler.Default,
            Package = Package == null ? setup.Package : Files.OpenPackage(Package),
            Persistent = new DiskFiles($"{Home}/data"),
            Cache = new DiskFiles($"{Home}/cache"),
            Preferences = settings,
            Network = Web.CreateNetworkHandler,
            Device = new DesktopDevice(settings, LocalServers, Locale),
            Shell = new DesktopShell(Installation, Dialogs),
        };
    }
}
