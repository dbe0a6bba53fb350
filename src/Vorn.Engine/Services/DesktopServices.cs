namespace Vorn.Engine;

/// <summary>What a program on a real machine reads, writes and asks.</summary>
public sealed record DesktopServices
{
    /// <summary>The folder in which all lies that the program writes.</summary>
    public required string Home { get; init; }

    /// <summary>A folder or a zip file; none for a program that needs no package.</summary>
    public string? Package { get; init; }

    public Installation Installation { get; init; } = new();

    public IFileDialogs? Dialogs { get; init; }

    /// <summary>The game's servers run on this machine, so that no network is needed to reach them.</summary>
    public bool ServersAreHere { get; init; }

    /// <summary>The user's language, such as "zh-CN"; none takes it from the environment.</summary>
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
            Network = Web.OverNetwork,
            Device = new DesktopDevice(settings, ServersAreHere, Locale),
            Shell = new DesktopShell(Installation, Dialogs),
        };
    }
}
