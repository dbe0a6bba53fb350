namespace Vorn.Engine;

/// <summary>The metadata that a mobile app package would provide. Deployment settings may override it.</summary>
public sealed class Installation
{
    public string PlatformId { get; set; } = "9187";
    public string ChannelId { get; set; } = "250";
    public string PackageName { get; set; } = "com.kelmar.quedo";
    public string GamePackage { get; set; } = "pilvo";
    public int VersionCode { get; set; } = 72;
    public string VersionName { get; set; } = "1.0.0";

    /// <summary>Host of the web back end; empty uses the game's default.</summary>
    public string ApiAddress { get; set; } = "";

    /// <summary>Return values of "GetApplicationData" and "GetPkgConfigString", by key.</summary>
    public Dictionary<string, string> Values { get; set; } = new() { ["PLAY_WHILE_DOWNLOADING_VERCODE"] = "0" };
}

/// <summary>Native file dialogs. Main thread only.</summary>
public interface IFileDialogs
{
    /// <returns>Path of the chosen image, or null if the user cancelled.</returns>
    Task<string?> PickImage();
}

/// <summary>Desktop implementation of the calls that the game makes to its mobile host.</summary>
public sealed class DesktopShell : IHostShell
{
    const long MaxImageBytes = 64 << 20;

    readonly Dictionary<string, Func<object?[], object?>> methods;
    readonly Installation package;
    readonly IFileDialogs? dialogs;
    Action<string> report = static _ => { };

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
            ["openApplicationMarket"] = address => Do(() => App.Current.Device.OpenUrl((string)address[0]!)),
            ["OpenGallery"] = _ => Do(StartPicking),
            ["TakePhoto"] = _ => Do(StartPicking),
            ["StartRecord"] = name => Do(() => StartRecording((string)name[0]!)),
            ["StopRecord"] = _ => Do(StopRecording),
        };
        // These notifications and screen calls are no-ops on a desktop.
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

    public object? Call(string method, object?[] arguments) => methods.TryGetValue(method, out var handler)
        ? handler(arguments)
        : throw new MissingMethodException("there is no such method on a desktop");

    static object? Do(Action action)
    {
        action();
        return null;
    }

    static string GetMemory()
    {
        var device = App.Current.Device;
        var stats = new { maxMemory = device.MemorySize, totalMemory = ProcessMemory.Used, freeMemory = device.FreeMemory };
        return Records.Write(stats);
    }

    void Report<T>(string name, T data) => report(Records.Write(new { msgName = name, data }));

    void StartRecording(string name)
    {
        if (!App.Current.VoiceRecorder.Start(name)) Report("RECORD_CALLBACK", new { name, recorded = false });
    }

    void StopRecording()
    {
        if (App.Current.VoiceRecorder.Stop() is { } name) Report("RECORD_CALLBACK", new { name, recorded = true });
    }

    void StartPicking() => _ = PickImage();

    /// <summary>Reports the path of the chosen image, or the reason for a failure, which the game shows to the user.</summary>
    async Task PickImage()
    {
        var (app, failure) = (App.Current, "no_dialog");
        try
        {
            if (dialogs == null) throw new NotSupportedException("there is no file dialog");
            if (await dialogs.PickImage().ConfigureAwait(false) is not { } path) return;
            failure = "unreadable";
            Report("OPEN_GALLERY_CALLBACK", await app.RunInBackground(() => CopyToCache(app, path)).ConfigureAwait(false));
        }
        catch (Exception e)
        {
            app.Log.Warning($"No image was picked: {e.Message}");
            Report("OPEN_GALLERY_FAILED", failure);
        }
    }

    /// <summary>Scripts cannot read the user's files, so they get the path of a copy.</summary>
    static string CopyToCache(App app, string path)
    {
        if (new FileInfo(path).Length > MaxImageBytes) throw new IOException("the file is too large");
        var image = File.ReadAllBytes(path);
        if (app.Images.Decode(image, path) == null) throw new IOException("the file can't be decoded");
        // Named by its content, so that a path that a script has stored never leads to another image.
        var copy = $"{app.Files.CachePath}/photos/{FileChecksum.Of(image).Hash}";
        app.Files.Write(copy, image);
        return copy;
    }
}
