namespace Vorn.Engine;

/// <summary>What a phone's package tells of itself. A deployment's settings may say otherwise.</summary>
public sealed class Installation
{
    public string PlatformId { get; set; } = "9187";
    public string ChannelId { get; set; } = "250";
    public string PackageName { get; set; } = "com.kelmar.quedo";
    public string GamePackage { get; set; } = "pilvo";
    public int VersionCode { get; set; } = 72;
    public string VersionName { get; set; } = "1.0.0";

    /// <summary>Host of the web back end; empty leaves the choice to the game.</summary>
    public string ApiAddress { get; set; } = "";

    /// <summary>Answers of "GetApplicationData" and "GetPkgConfigString", by name.</summary>
    public Dictionary<string, string> Values { get; set; } = new() { ["PLAY_WHILE_DOWNLOADING_VERCODE"] = "0" };
}

/// <summary>The system's own windows in which a player chooses files. Main thread.</summary>
public interface IFileDialogs
{
    /// <returns>Where the chosen picture lies on the disk; none when nothing was chosen.</returns>
    Task<string?> PickPicture();
}

/// <summary>Answers on a desktop what the game asks a phone.</summary>
public sealed class DesktopShell : IHostShell
{
    const long LongestPicture = 64 << 20;

    readonly Dictionary<string, Func<object?[], object?>> methods;
    readonly Installation package;
    readonly IFileDialogs? dialogs;
    Action<string> report = static _ => { };
    int pictures;

    public DesktopShell(Installation? package = null, IFileDialogs? dialogs = null)
    {
        this.package = package ??= new Installation();
        this.dialogs = dialogs;
        methods = new Dictionary<string, Func<object?[], object?>>
        {
            ["getPlatformId"] = _ => package.PlatformId,
            ["getChannelId"] = _ => package.ChannelId,
            ["getPackageName"] = _ => package.PackageName,
            ["getGamePkg"] = _ => package.GamePackage,
            ["getUsingAPIAddress"] = _ => package.ApiAddress,
            ["getVersionCode"] = _ => package.VersionCode,
            ["getVersionName"] = _ => package.VersionName,
            ["GetApplicationData"] = name => package.Values.GetValueOrDefault((string)name[0]!, ""),
            ["GetPkgConfigString"] = name => package.Values.GetValueOrDefault((string)name[0]!, ""),
            ["GetMemory"] = _ => GetMemory(),
            ["GetScreenBrightnessN"] = _ => 1f,
            ["IsNeedLoadObbFile"] = _ => false,
            ["RestartApplication"] = _ => Do(App.Current.Restart),
            ["openApplicationMarket"] = address => Do(() => App.Current.Device.OpenAddress((string)address[0]!)),
            ["OpenGallery"] = _ => Do(StartPicking),
            ["TakePhoto"] = _ => Do(StartPicking),
        };
        // A desktop has no use for these notices and no screen to adapt.
        foreach (var notice in new[]
        {
            "CheckUpdateStart", "CheckUpdateFinish", "UnzipResStart", "UnzipResFinish", "GameResLoadingError", "openDownload",
            "ClickEnterGameButton", "GameServerSelect", "SetScreenBrightnessN", "GetScreenAdapationInfo",
        })
        {
            methods[notice] = static _ => null;
        }
    }

    public void Start(Action<string> report)
    {
        this.report = report;
        var names = new { game_id = package.PlatformId, partner_id = package.ChannelId, game_pkg = package.GamePackage };
        Report("INIT_CALLBACK", names);
    }

    public object? Call(string method, object?[] arguments) => methods.TryGetValue(method, out var answer)
        ? answer(arguments)
        : throw new MissingMethodException("there is no such method on a desktop");

    static object? Do(Action action)
    {
        action();
        return null;
    }

    static string GetMemory()
    {
        var device = App.Current.Device;
        var figures = new { maxMemory = device.MemorySize, totalMemory = ProcessMemory.Used, freeMemory = device.FreeMemory };
        return Records.Write(figures);
    }

    void Report<T>(string name, T data) => report(Records.Write(new { msgName = name, data }));

    void StartPicking() => _ = PickPicture();

    /// <summary>Scripts may read no file of the player's: what he picks is copied to where they may.</summary>
    async Task PickPicture()
    {
        var app = App.Current;
        try
        {
            if (dialogs == null || await dialogs.PickPicture().ConfigureAwait(false) is not { } path) return;
            if (new FileInfo(path).Length > LongestPicture) throw new IOException("it is too large");
            var copy = $"{app.Files.CachePath}/photos/{Interlocked.Increment(ref pictures)}";
            app.Files.Write(copy, await File.ReadAllBytesAsync(path).ConfigureAwait(false));
            Report("OPEN_GALLERY_CALLBACK", copy);
        }
        catch (Exception e)
        {
            app.Log.Error($"The picture can't be taken: {e.Message}");
        }
    }
}
