using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Resource;

namespace Vorn.Game.Tests;

/// <summary>A headless game with files of its own: installed ones, downloaded ones, and a content server.</summary>
sealed class Content : IDisposable
{
    public const string Server = "https://content.invalid/android//optional/res/";

    /// <param name="window">None for a usual one.</param>
    public Content(HeadlessWindow? window = null)
    {
        Stage = new GameStage(setup => setup with
        {
            Package = Package,
            Persistent = Downloads,
            Network = () => Web,
            Window = window ?? setup.Window,
        });
        GameAssets.AddTo(Stage.App.Bundles.Types);
        // The state in which the start-up leaves it: plain files of the package.
        (Md5.NeedMD5, AES.NeedAES) = (false, false);
        LoadResPolicy.SetPolicy(4);
        _ = LoadController.Instance;
        Stage.Step();
    }

    public GameStage Stage { get; }
    public MemoryFiles Package { get; } = new("/package");
    public MemoryFiles Downloads { get; } = new("/downloads");
    public FakeWeb Web { get; } = new();

    public static byte[] Bundle(string path, params (string Name, string Type, byte[] Data)[] assets)
    {
        var writer = new BundleWriter(path.Split('.')[0]);
        foreach (var (name, type, data) in assets) writer.Add(name, type, data);
        return writer.ToArray();
    }

    public byte[] Texture(int width = 4, int height = 4) =>
        TextureFormat.Write(width, height, default, default, Stage.App.Pictures.EncodePng(new Texture2D(width, height)));

    /// <summary>Installs bundles with one piece of data each, which holds its path.</summary>
    public void InstallText(params string[] paths)
    {
        foreach (var path in paths) Install(path, ("a", "data", Encoding.UTF8.GetBytes(path)));
    }

    public void Install(string path, params (string Name, string Type, byte[] Data)[] assets) =>
        Package.Put($"assets/res/{path}", Bundle(path, assets));

    public void Dispose() => Stage.Dispose();
}
