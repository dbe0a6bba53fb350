using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Resource;

namespace Vorn.Game.Tests;

/// <summary>A headless game with in-memory installed files, downloaded files and a fake content server.</summary>
sealed class ContentStage : IDisposable
{
    public const string Server = "https://content.invalid/android//optional/res/";

    /// <param name="window">Null for the default window.</param>
    public ContentStage(HeadlessWindow? window = null, IAudioOutput? audio = null)
    {
        Stage = new GameStage(setup => setup with
        {
            Graphics = Graphics,
            Package = Package,
            Persistent = Downloads,
            Network = () => Web,
            Window = window ?? setup.Window,
            Audio = audio ?? setup.Audio,
        });
        GameAssets.AddTo(Stage.App.Bundles.Types);
        // The same state as after start-up: unencrypted files, read from the package.
        Md5.NeedMD5 = false;
        AES.NeedAES = false;
        LoadResPolicy.SetPolicy(4);
        _ = LoadController.Instance;
        Stage.Step();
    }

    public GameStage Stage { get; }
    public MemoryFiles Package { get; } = new("/package");
    public MemoryFiles Downloads { get; } = new("/downloads");
    public RecordingDevice Graphics { get; } = new();
    public FakeWeb Web { get; } = new();

    public static byte[] Bundle(string path, params (string Name, string Type, byte[] Data)[] assets)
    {
        var writer = new BundleWriter(path.Split('.')[0]);
        foreach (var (name, type, data) in assets) writer.Add(name, type, data);
        return writer.ToArray();
    }

    public byte[] Texture(int width = 4, int height = 4) =>
        TextureFormat.Write(width, height, default, default, Stage.App.Images.EncodePng(new Texture2D(width, height)));

    /// <summary>Installs a bundle at each path, with one data asset that contains the path.</summary>
    public void InstallText(params string[] paths)
    {
        foreach (var path in paths) Install(path, ("a", "data", Encoding.UTF8.GetBytes(path)));
    }

    public void Install(string path, params (string Name, string Type, byte[] Data)[] assets) =>
        Package.Put($"assets/res/{path}", Bundle(path, assets));

    public void Dispose() => Stage.Dispose();
}
