/*
 * Packs the real sample content and loads the result with the engine's loader, the server's reader
 * and the running game code. The two tests that run an App pack into assets/res below the output
 * folder, hand the output folder to the App as its package, and call the managers' updates by
 * hand. Those managers are singletons, so both tests call Shared.Forget before using them and
 * again at the end.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.UI;

namespace Vorn.Packing.Tests;

/// <summary>Checks the sample world's content.</summary>
public sealed class SampleTests : IDisposable
{
    readonly PackWorkspace workspace = new();

    public void Dispose() => workspace.Dispose();

    /// <summary>
    /// Walks up from the folder of the test binaries to the one that holds Vorn.slnx. If no folder
    /// above has it, Parent ends as null and the loop throws.
    /// </summary>
    internal static string Content()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Vorn.slnx"))) folder = folder.Parent!;
        return Path.Combine(folder.FullName, "world", "Content");
    }

    [Fact]
    public void All_sample_content_packs_and_loads()
    {
        Assert.Empty(PackRun.Run(Content(), workspace.Output).Problems);
        using var loader = new BundleLoader(workspace.Output);
        var files = workspace.Files().Keys.Where(static file => file.EndsWith(".bndl"));
        // ToList opens all the bundles before the first is loaded; a lazy sequence would open each
        // one only when its turn came.
        foreach (var bundle in files.Select(loader.Open).ToList())
        {
            var taken = bundle.LoadAll();
            Assert.Equal(bundle.Names.Count, taken.Count);
            foreach (var texture in taken.OfType<Texture2D>()) Assert.Contains(texture.Pixels, static value => value != 0);
        }
        Assert.Empty(loader.Lines);

        var worldFile = Path.Combine(workspace.Sources, WorldFileWriter.Name);
        WorldFileWriter.Write(workspace.Output, worldFile);
        Assert.NotEmpty(Server.WorldFile.Read(worldFile).Maps[1001].Nodes.Spawns);
    }

    [Fact]
    public void The_game_finds_all_its_tables()
    {
        PackRun.Run(Content(), Path.Combine(workspace.Output, "assets", "res"));
        var log = new List<LogEntry>();
        Shared.Forget();
        using var app = new App(new AppSetup { Package = new DiskFiles(workspace.Output), Echo = log.Add });
        GameAssets.AddTo(app.Bundles.Types);
        // PackRun's output is used directly here, without publishing, so the game must read it
        // without hashes or decryption.
        Md5.NeedMD5 = false;
        AES.NeedAES = false;
        LoadResPolicy.SetPolicy(4);
        var isLoaded = false;
        TableManager.Instance.OnResUpdateCompleted(() => isLoaded = true);
        // The limit of 600 steps turns a load that never completes into a failed assertion instead
        // of an endless loop.
        for (var i = 0; i < 600 && !isLoaded; i++)
        {
            ExlDataManger.Instance.Update();
            app.Step();
        }
        // Checked before isLoaded, so that a failure shows the logged messages and not just a
        // false flag.
        Assert.Empty(log.Where(static line => line.Kind != LogKind.Info).Select(static line => line.Text));
        Assert.True(isLoaded);
        Assert.Equal("login", DupTable.GetNewUserDupConfig()?.sceneName);
        Shared.Forget();
    }

    [Fact]
    public void Output_does_not_depend_on_the_source_folder_path()
    {
        PackRun.Run(Content(), workspace.Output);
        using var other = new PackWorkspace();
        // The files are also written in reverse order, so a dependence on the order of creation
        // would show as well.
        foreach (var file in Directory.EnumerateFiles(Content(), "*", SearchOption.AllDirectories).Reverse())
        {
            other.Write(Path.GetRelativePath(Content(), file), File.ReadAllBytes(file));
        }
        other.Pack();
        Assert.Equal(workspace.Files(), other.Files());
    }

    [Fact]
    public void Every_panel_resolves_all_its_sprites_and_texts()
    {
        PackRun.Run(Content(), Path.Combine(workspace.Output, "assets", "res"));
        var log = new List<string>();
        using var app = new App(new AppSetup
        {
            Package = new DiskFiles(workspace.Output),
            FixedDelta = 1 / 60f,
            Echo = line => log.Add(line.Text),
        });
        Shared.Forget();
        GameAssets.AddTo(app.Bundles.Types);
        Md5.NeedMD5 = false;
        AES.NeedAES = false;
        LoadResPolicy.SetPolicy(4);
        _ = LoadController.Instance;
        UIManager.Instance.OnHotResUpdateCompleted();
        var files = workspace.Files().Keys.Where(static file => file.Contains("ui/groupconfig/"));
        // ToList requests each panel once; the list is walked twice below, and a lazy sequence
        // would request new panels each time.
        var panels = files.Select(static file => Path.GetFileNameWithoutExtension(file))
            .Select(static name => UICompInstanceManager.Instance.RequestRes(name, null, needSelfCanvas: true)).ToList();
        panels.ForEach(static panel => panel.Show());
        // 120 steps of 1/60 second give the panels two seconds of game time to reach the Normal
        // state.
        for (var i = 0; i < 120; i++)
        {
            UIManager.Instance.Update();
            app.Step();
        }
        foreach (var panel in panels)
        {
            Assert.Equal(UICompInstance.PanelStatus.Normal, panel.Status);
            // A list's image is only a mask, and item cells are empty until a script fills them.
            // A bar's shader needs no sprite, and a transparent image only groups its children or takes taps.
            var images = panel.Elements
                .Where(static element => element.Data.imageCompData is { imageName: not "", color.A: > 0 })
                .Select(static element => element.Object.Get<Image>()!);
            var texts = panel.GameObj!.GetAll<Text>();
            Assert.All(images, static image => Assert.True(image is { Sprite: not null, Color.A: > 0 }, image.Object.Name));
            Assert.All(texts, static text => Assert.True(text.Font != null, text.Object.Name));
        }
        // Unlike the table test, this one accepts no log line of any kind, not even information.
        Assert.Empty(log);
        Shared.Forget();
    }
}
