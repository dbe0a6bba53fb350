/*
 * Packs two content folders into subfolders of the output folder, opens the resulting bundles in
 * an app and looks assets up by reference. The order matters: Pack writes the files that Open
 * enumerates, and Find searches the bundles of App.Current, so it needs Open to have run on that
 * app.
 */
using Vorn.Engine;
using Vorn.Packing;
using Vorn.Resource;

namespace Vorn.Gallery;

/// <summary>The gallery's textures, shaders and materials, packed and loaded the same way as the game's.</summary>
static class Art
{
    /// <summary>The gallery's output folder.</summary>
    public static string Folder { get; } = Path.Combine(Root(), "out", "gallery");

    /// <summary>Incrementally packs the gallery's content and the sample world's.</summary>
    public static void Pack()
    {
        Pack("tests/Gallery/Content", "own");
        Pack("world/Content", "world");
    }

    public static void Open(App app)
    {
        GameAssets.AddTo(app.Bundles.Types);
        foreach (var folder in new[] { "own", "world" })
        {
            foreach (var file in Directory.EnumerateFiles(Path.Combine(Folder, folder), "*.bndl", SearchOption.AllDirectories))
            {
                app.Bundles.Open(File.ReadAllBytes(file), file);
            }
        }
    }

    /// <param name="reference">Such as "ui/texture/rtex_common#panel".</param>
    public static T Find<T>(string reference) where T : EngineObject =>
        (T?)App.Current.Bundles.Find(reference, typeof(T)) ?? throw new InvalidOperationException($"There is no '{reference}'.");

    public static Sprite Sprite(string name) => Find<Sprite>($"gallery#{name}");

    public static Sprite Common(string name) => Find<Sprite>($"ui/texture/rtex_common#{name}");

    static void Pack(string sources, string name)
    {
        var result = PackRun.Run(Path.Combine(Root(), sources), Path.Combine(Folder, name));
        // A single problem is enough to stop; they are joined one per line, and Program prints the
        // message and exits with 1.
        if (result.Problems.Count > 0) throw new InvalidDataException(string.Join('\n', result.Problems));
    }

    static string Root()
    {
        // Climbs from the folder of the binaries to the nearest one that holds Vorn.slnx, so the
        // paths do not depend on the working directory.
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Vorn.slnx"))) folder = folder.Parent!;
        return folder.FullName;
    }
}
