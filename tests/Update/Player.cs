using System.Diagnostics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Game.Tests;

namespace Vorn.Update.Tests;

/// <summary>An installed game that starts once.</summary>
sealed class Player : IDisposable
{
    // What the log says when nothing goes on without the player.
    static readonly string[] Halts = ["弹窗提示玩家手动请求", "文件下载失败", "can't be written", "can't be finished"];

    // A machine with much to do may take its time.
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    readonly IFileStore disk;
    readonly GameStage stage;

    public Player(World world, IFileStore disk, Func<HttpMessageHandler> network)
        : this(world.Address, world.Package, disk, network) { }

    public Player(string server, string package, IFileStore disk, Func<HttpMessageHandler> network)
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

    /// <summary>Steps until the update has ended, halts or is broken off.</summary>
    /// <returns>True when the game could go on with its start.</returns>
    public bool Update(Func<bool>? isOver = null)
    {
        var done = false;
        var update = new ResServerUpdate();
        update.StartCheck(() => done = true);
        StepUntil(() => done || isOver?.Invoke() == true || Halted(), update.Update);
        update.OnDestroy();
        return done;
    }

    /// <summary>An update that nothing hinders.</summary>
    public void UpdateWell()
    {
        Assert.True(Update(), string.Join('\n', Errors));
        Assert.Empty(Errors);
    }

    /// <summary>Has the optional files fetched.</summary>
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

    /// <summary>The version whose files are here. All of them must be, whole, and no others.</summary>
    public string FindVersion(World world)
    {
        UpdateJournal.Finish();
        var held = new InfoContainer(EInfoContainerType.Base);
        var names = disk.List("res").Select(name => name["res/".Length..]).ToList();
        if (held.Version == null)
        {
            Assert.Empty(names.Except(["info.txt"]));
            return "";
        }
        ResFileManager.ReadFileData(held.Content!, out var required, out var optional, out _);
        var listed = required.All.Concat(optional.All).Select(file => file.RelatePath).ToList();
        Assert.Equal(listed.Order(), names.Except(["hotInfo.txt", "info.txt", "opinfo.txt", "signed.txt"]).Order());
        foreach (var name in listed.Concat(["opinfo.txt", "signed.txt"]))
        {
            Assert.Equal(world.ReadStored(held.Version, name), disk.Read($"res/{name}"));
        }
        // What is installed and not in the list must be as the version has it, too.
        foreach (var name in world.RequiredFiles(held.Version).Except(listed))
        {
            var places = new[] { "res", "Resources" }.Select(part => Path.Combine(world.Package, "assets", part, name));
            Assert.Equal(world.ReadStored(held.Version, name), File.ReadAllBytes(places.First(File.Exists)));
        }
        return held.Version;
    }

    void StepUntil(Func<bool> isOver, Action step)
    {
        var watch = Stopwatch.StartNew();
        for (var frame = 0; !isOver(); frame++)
        {
            Assert.True(watch.Elapsed < Patience, string.Join('\n', stage.Lines.Select(line => line.Text)));
            // Answers that are remembered come at once. While others are on their way, the game's clock must not run ahead of
            // the real one: the game would give them up.
            var isWaiting = frame > 60;
            if (isWaiting) Thread.Sleep(1);
            stage.Step(isWaiting ? 0.001 : 1 / 60.0);
            step();
        }
    }

    bool Halted() => Errors.Any(error => Halts.Any(error.Contains)) || Errors.Count(error => error.Contains("is refused")) > 5;

    public void Dispose() => stage.Dispose();
}
