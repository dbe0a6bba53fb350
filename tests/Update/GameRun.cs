using System.Diagnostics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Game.Tests;

namespace Vorn.Update.Tests;

/// <summary>One run of an installed game.</summary>
sealed class GameRun : IDisposable
{
    // Log messages which mean that the update has stopped and waits for the user.
    static readonly string[] HaltMessages = ["弹窗提示玩家手动请求", "文件下载失败", "can't be written", "can't be prepared"];

    // In real time, and so long that only a hang reaches it.
    static readonly TimeSpan StepTimeout = TimeSpan.FromMinutes(3);

    readonly IFileStore disk;
    readonly GameStage stage;

    public GameRun(PublishedWorld world, IFileStore disk, Func<HttpMessageHandler> network)
        : this(world.Address, world.Package, disk, network) { }

    public GameRun(string server, string package, IFileStore disk, Func<HttpMessageHandler> network)
    {
        this.disk = disk;
        var installation = new Installation { ApiAddress = server };
        stage = new GameStage(setup => setup with
        {
            Package = Files.OpenPackage(package),
            Persistent = disk,
            Network = network,
            Shell = new DesktopShell(installation),
        });
        stage.App.Web.MaxLength = 1 << 20;
    }

    public IEnumerable<string> Errors => stage.Errors;

    /// <summary>True once the game has asked its host to start it again.</summary>
    public bool IsRestarting => stage.App.Quitting;

    /// <summary>Steps frames until the update completes, halts, or <paramref name="isOver"/> returns true.</summary>
    /// <returns>True if the update completed, so that startup could continue.</returns>
    public bool Update(Func<bool>? isOver = null)
    {
        var done = false;
        var update = new ResServerUpdate();
        update.StartCheck(() => done = true);
        StepUntil(() => done || isOver?.Invoke() == true || IsRestarting || Halted(), update.Update);
        update.OnDestroy();
        return done;
    }

    /// <summary>Runs an update and asserts that it completes without errors.</summary>
    public void AssertUpdates()
    {
        Assert.True(Update(), string.Join('\n', Errors));
        Assert.Empty(Errors);
    }

    /// <summary>Downloads the optional files.</summary>
    public void FetchOptional()
    {
        Assert.True(LoadResPolicy.AnalyseOptionalList().IsCompletedSuccessfully);
        LoadResPolicy.OnLoadOptionalRes();
        StepUntil(() => OpResLoadManager.Instance.IsFinish, () => OpResLoadManager.Instance.Update());
        OpResLoadManager.Instance.Update();
    }

    public void LoadPatch()
    {
        CodePatchLoadHelp.Instance.TryLoadCodePatch();
        stage.Step(frames: 5);
    }

    public string? RunScript(string name) =>
        LoadController.Instance.LoadLuaSyn(name) is { } source ? System.Text.Encoding.UTF8.GetString(source) : null;

    public string? LoadTable(string name) =>
        Load(PathManager.ExcelPath(name, withExtName: false)) is { } table ? System.Text.Encoding.UTF8.GetString(table) : null;

    /// <summary>Returns the installed version, after asserting that exactly its files are on disk and intact.</summary>
    public string VerifyInstalledVersion(PublishedWorld world)
    {
        UpdateJournal.Finish();
        var installed = new InfoContainer(EInfoContainerType.Base);
        var names = disk.List("res").Select(name => name["res/".Length..]).ToList();
        if (installed.Version == null)
        {
            Assert.Empty(names.Except(["info.txt"]));
            return "";
        }
        ResFileManager.ReadFileData(installed.Content!, out var required, out var optional, out _);
        var listed = required.All.Concat(optional.All).Select(file => file.RelatePath).ToList();
        Assert.Equal(listed.Order(), names.Except(["hotInfo.txt", "info.txt", "opinfo.txt", "signed.txt"]).Order());
        foreach (var name in listed.Concat(["opinfo.txt", "signed.txt"]))
        {
            Assert.Equal(world.ReadStored(installed.Version, name), disk.Read($"res/{name}"));
        }
        // Required files that weren't downloaded come from the package, and must match this version too.
        foreach (var name in world.RequiredFiles(installed.Version).Except(listed))
        {
            var candidates = new[] { "res", "Resources" }.Select(part => Path.Combine(world.Package, "assets", part, name));
            Assert.Equal(world.ReadStored(installed.Version, name), File.ReadAllBytes(candidates.First(File.Exists)));
        }
        return installed.Version;
    }

    byte[]? Load(string path)
    {
        var results = new List<object?>();
        LoadController.Instance.LoadTextFileAsset(path, (_, file) => results.Add(file), ResExtType.Excel, bDecrypt: false);
        StepUntil(() => results.Count > 0, static () => { });
        return results[0] as byte[];
    }

    void StepUntil(Func<bool> isOver, Action step)
    {
        var watch = Stopwatch.StartNew();
        for (var frame = 0; !isOver(); frame++)
        {
            Assert.True(watch.Elapsed < StepTimeout, string.Join('\n', stage.Lines.Select(line => line.Text)));
            // Cached responses arrive at once; real ones need the processor.
            if (frame > 60) Thread.Sleep(1);
            // The game clock stands still, so no request times out, however long a busy machine delays the server.
            stage.Step(seconds: 0);
            step();
        }
    }

    bool Halted() =>
        Errors.Any(error => HaltMessages.Any(error.Contains)) || Errors.Count(error => error.Contains("is refused")) > 5;

    public void Dispose() => stage.Dispose();
}
