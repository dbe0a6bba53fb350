namespace Vorn.Engine;

/// <summary>Configures an app with real disk, network, device and shell services.</summary>
public sealed record DesktopServices
{
    const string Downloads = "res";

    /// <summary>The list of downloads and the folder of voices: a folder of downloads has at least one of them.</summary>
    static readonly string[] DownloadMarks = ["hotInfo.txt", "msc"];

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
        var settings = new DiskFiles($"{Home}/settings") { IsExclusive = true };
        return setup with
        {
            Workers = TaskScheduler.Default,
            Package = Package == null ? setup.Package : Files.OpenPackage(Package),
            Persistent = new DiskFiles($"{Home}/data") { IsExclusive = true, MovedFolder = FindMovedDownloads() },
            Cache = new DiskFiles($"{Home}/cache") { IsExclusive = true },
            Preferences = settings,
            Network = Web.CreateNetworkHandler,
            Device = new DesktopDevice(settings, LocalServers, Locale),
            Shell = new DesktopShell(Installation, Dialogs),
        };
    }

    /// <summary>
    /// Finds the downloads if the user has moved them to another disk and left a link. The app may delete the whole folder, so a
    /// folder with other files in it is not used.
    /// </summary>
    (string Name, string Path)? FindMovedDownloads()
    {
        try
        {
            var target = Directory.ResolveLinkTarget($"{Home}/data/{Downloads}", returnFinalTarget: true)?.FullName;
            return target == null || File.Exists(target) || HasOtherFiles(target) ? null : (Downloads, target);
        }
        catch (IOException)
        {
            // There is no such folder yet, or the link leads in a circle.
            return null;
        }
    }

    static bool HasOtherFiles(string folder) => Directory.Exists(folder)
        && Directory.EnumerateFileSystemEntries(folder).Any()
        && !Array.Exists(DownloadMarks, mark => Path.Exists(Path.Combine(folder, mark)));
}
