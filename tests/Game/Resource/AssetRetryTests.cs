/*
 * Checks that a failed load isn't remembered as final: the next request has to try again and
 * succeed once the content is there. The first test goes through the game's own users of assets,
 * using a table of functions that start a request and return a check for its arrival. The other
 * two use leases on the labs, with a bundle that is installed late or a damaged one that is
 * downloaded anew. Between attempts a test changes the policy, the files or nothing at all, then
 * steps the stage.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Resource;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Content that is missing at the first request, such as an optional file while the network is down.</summary>
public sealed class AssetRetryTests : IDisposable
{
    /// <summary>
    /// Arguments for LoadResPolicy.SetPolicy. ContentStage starts with 4, which finds the bundles
    /// installed by the constructor; with 6 they aren't found.
    /// </summary>
    const int InstalledFiles = 4, DownloadedFiles = 6;

    readonly ContentStage content = new();

    /// <summary>Each requests an asset the way the game does, and returns whether it has arrived.</summary>
    readonly Dictionary<string, Func<Func<bool>>> requests;

    public AssetRetryTests()
    {
        content.InstallEffect("spark");
        content.Install("actor/ani/run.bndl", ("run", "clip", ClipFormat.Write(new AnimationClip { Length = 2 })));
        content.Install("scene/tex/bark.bndl", ("bark", "texture", content.Texture()));
        content.Install(
            "ui/mat/mat_text_effect.bndl", ("mat_text_effect", "material", """{ "shader": "Outline" }"""u8.ToArray()));
        content.Install("audio/tap.bndl", ("tap", "audio", WavFormat.Write(new short[100], 1, 1000)));
        var sprite = SpriteFormat.Write("ui/texture/tex_a", default, default, default);
        content.Install("ui/texture/tex_a.bndl", ("tex_a", "texture", content.Texture()), ("red", "sprite", sprite));
        // The outline request below asks for this row by its id.
        OutLineTable.OutLineEcontLoaded("", ProtobufTool.PSerialize(
            new OutlineECont_Assemble { outlineEContList = { new OutlineECont { id = 1, outlineColor = "#ff0000" } } }));
        // The binding and the texture pair are made once, so the second attempt goes through the
        // very object whose first attempt failed. The sound and the effect are created anew each
        // time.
        var binding = new AssetBinding<MaterialLab, Material>();
        var bark = new Material(Stage.App.RenderPipeline.Shaders.Find("Transparent")!);
        // Starts with the low texture; arrival shows in the material's texture being named bark
        // instead.
        var pair = new TexturepairContent("_MainTex", new Texture2D(1, 1) { Name = "bark@low" }, bark);

        requests = new Dictionary<string, Func<Func<bool>>>
        {
            ["material"] = () => When(done => binding.Request("ui/mat/mat_text_effect.bndl", (_, _) => done())),
            ["outline"] = () => When(done => OutLineManager.Instance.OrderMaterialRes(1, _ => done())),
            ["sprite"] = () => When(done => UITextureResFactory.Instance.OrderSpriteRes("tex_a/red", 0, (_, _) => done())),
            ["sound"] = () =>
            {
                var sound = new AudioInstance("tap");
                return () => sound.LastTime > 0;
            },
            ["effect"] = () =>
            {
                // The effect object exists before its content does, so arrival has to be read from
                // its state.
                var effect = EffectManager.Instance.CreateSceneEffect("spark", Vector3.Zero, Vector3.One, Quaternion.Identity)!;
                return () => effect.ReallyActive;
            },
            ["high texture"] = () =>
            {
                pair.ApplyHighTexture();
                return () => bark.GetTexture("_MainTex")?.Name == "bark";
            },
        };
    }

    GameStage Stage => content.Stage;

    public void Dispose() => content.Dispose();

    [Theory]
    [InlineData("material")]
    [InlineData("outline")]
    [InlineData("sprite")]
    [InlineData("sound")]
    [InlineData("effect")]
    [InlineData("high texture")]
    public void Missing_asset_arrives_once_it_exists_and_is_requested_again(string kind)
    {
        // The constructor has only installed files and requested none of them, so this policy
        // already governs the first attempt.
        LoadResPolicy.SetPolicy(DownloadedFiles);
        var hasArrived = requests[kind]();
        Stage.Step(frames: 5);
        Assert.False(hasArrived());
        Assert.Single(Stage.Errors);

        Stage.Step(seconds: 31);
        LoadResPolicy.SetPolicy(InstalledFiles);
        hasArrived = requests[kind]();
        Stage.Step(frames: 5);
        Assert.True(hasArrived());
        // Counts over the whole test: neither the wait nor the second attempt may log anything
        // more.
        Assert.Single(Stage.Errors);
    }

    /// <summary>Shaders are never unloaded, but must be retried like all others.</summary>
    [Theory]
    [InlineData("actor/mat/hero.bndl")]
    [InlineData("actor/tex/skin.bndl")]
    [InlineData("shader/skin.bndl")]
    public void Failed_asset_or_dependency_is_reported_once_and_loaded_by_the_next_request(string missing)
    {
        string[] paths = ["actor/mat/hero.bndl", "actor/tex/skin.bndl", "shader/skin.bndl"];
        content.InstallText([.. paths.Where(path => path != missing)]);
        int failures = 0, arrivals = 0;
        Request();
        Request();
        // Each request reports its own failure exactly once, also when the path is already known
        // to have failed.
        Assert.Equal((2, 0), (failures, arrivals));
        // A failed lease gives back everything, including references to dependencies that did
        // load. An entry that is gone counts as zero.
        Assert.All(paths.Select(FindEntry), static entry => Assert.Equal(0, entry?.RefCount ?? 0));

        content.InstallText(missing);
        Request();
        // Success adds an arrival and no failure.
        Assert.Equal((2, 1), (failures, arrivals));

        void Request()
        {
            var dependencies = new DependenceInfo();
            dependencies.SetMaterialInfo(
                new MatAndDependRes { Name = "hero", textureArray = [paths[1]], shaderArray = [paths[2]] });
            var lease = new AssetLeases(failed: () => failures++);
            lease.Request<DataFile>(MaterialLab.Instance, paths[0], _ => arrivals++, dependencies);
            Stage.Step(frames: 5);
        }

        // Looks in the three labs in turn, since a path alone doesn't tell which of them holds it.
        static ResLoader? FindEntry(string path) =>
            new AbstractBaseLab[] { MaterialLab.Instance, TextureLab.Instance, ShaderLab.Instance }
            .Select(lab => lab.GetResLoader(path)).FirstOrDefault(static entry => entry != null);
    }

    /// <summary>Both files are damaged: one doesn't open, the other has no readable asset.</summary>
    [Theory]
    [InlineData(EPairType.Persistent, true)]
    [InlineData(EPairType.Persistent, false)]
    [InlineData(EPairType.InPackage, true)]
    public void Damaged_bundle_is_downloaded_by_the_next_request(EPairType location, bool opens)
    {
        const string path = "actor/tex/skin.bndl";
        // Either a proper bundle whose texture data can't be read, or three bytes that aren't a
        // bundle at all.
        byte[] damaged = opens ? ContentStage.Bundle(path, ("skin", "texture", [1, 2, 3])) : [1, 2, 3];
        if (location == EPairType.InPackage) content.Package.Put($"assets/res/{path}", damaged);
        else content.Downloads.Put($"res/{path}", damaged);
        LoadResPolicy.SetPolicy(5);
        LoadResPolicy.InitAllPairs();
        // Lists the damaged file at its location, so the first request takes it for present and
        // reads it there.
        LoadResPolicy.ReadPairFileData(location, $"1\ncode\n{path} 0 1");
        // The intact copy is offered in the hot folder, not in the optional one that the constant
        // names.
        content.Web.Respond($"{ContentStage.Server.Replace("optional", "hot")}{path}",
            ContentStage.Bundle(path, ("skin", "texture", content.Texture())));

        Assert.Null(Request());
        // The first attempt only finds the damage; downloading is left to the next request.
        Assert.Empty(content.Web.Requests);
        Assert.NotNull(Request());
        // The download is used from now on.
        TextureLab.Instance.Destroy();
        // Destroy has emptied the cache, so the next request must read the file again. An
        // unchanged count proves that it comes from storage, not from the server.
        var count = content.Web.Requests.Count;
        Assert.NotNull(Request());
        Assert.Equal(count, content.Web.Requests.Count);

        Texture2D? Request()
        {
            // Stays null when the load fails, because the callback is then never called.
            Texture2D? texture = null;
            var lease = new AssetLeases(failed: null);
            lease.Request<Texture2D>(TextureLab.Instance, path, asset => texture = asset);
            Stage.Step(frames: 10);
            lease.Release();
            return texture;
        }
    }

    /// <summary>
    /// Turns a request with a callback into a check that can be polled. Each call has a flag of its
    /// own, so a late callback from the first attempt can't pass for the second.
    /// </summary>
    static Func<bool> When(Action<Action> request)
    {
        var isDone = false;
        request(() => isDone = true);
        return () => isDone;
    }
}
