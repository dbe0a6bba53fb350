/*
 * Boots a GameStage on a headless window with in-memory package files and a recording graphics
 * device, so that tests can judge the loading screens by the draws they cause. The constructor
 * builds this chain and steps six frames. A test then changes the game through the properties,
 * advances it with Step or Tap, and reads DrawnTextures. The stage and this class share the window
 * and the device: the stage uses them, while this class reads them and disposes of them.
 */
using System.Numerics;
using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Engine.Platform;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>A booted game whose host never becomes ready, with 1 x 1 loading textures. Records the draw calls.</summary>
sealed class ScreenStage : IDisposable
{
    /// <summary>
    /// Used twice: each name gets a PNG in the package, and DrawnTextures leaves out draws whose
    /// texture is not named here.
    /// </summary>
    static readonly string[] Names =
    [
        "nalvi_start", "nalvi_start3", "background_yinliangtiao", "sign_yinliangtiao", "effect", "tipbg", "surebg", "logbg",
        "reconnect_img", "reconnect_tip",
    ];

    readonly RecordingDevice device = new();
    readonly HeadlessWindow window;
    readonly GameStage stage;

    public ScreenStage(int width = 720, int height = 1280, string? tips = null, params int[] draws)
    {
        // Assigned before the stage is made, because the setup callback reads this field.
        window = new HeadlessWindow(width, height);
        var package = new MemoryFiles("/package");
        var png = new SkiaImageCodec().EncodePng(new ImageData(1, 1, [255, 255, 255, 255]));
        foreach (var name in Names) package.Put($"assets/Resources/Loading/{name}.png", png);
        package.Put("assets/Resources/Loading/font_vn.ttf", [0]);
        if (tips != null) package.Put("assets/Resources/Loading/hot_tip.txt", Encoding.UTF8.GetBytes(tips));
        stage = new GameStage(setup => setup with
        {
            Graphics = device,
            Package = package,
            Shell = Shell,
            Random = new ScriptedRandom(draws),
            Window = window,
        });
        stage.App.World.Create("MainEnter").Add<MainEnter>();
        // An overlay is visible until the back end has responded to the version check.
        Step(frames: 6);
    }

    public App App => stage.App;

    /// <inheritdoc cref="RecordingDevice.IsIncomplete"/>
    public bool IsSceneIncomplete { set => device.IsIncomplete = value; }

    public FakeShell Shell { get; } = TestHost.Create();
    public MainUpdate Main => MainUpdate.Instance;
    public LoadingView Loading => Main.AddComponent<LoadingView>();
    public ReconnectTipView Overlay => Main.AddComponent<ReconnectTipView>();
    public IEnumerable<string> Errors => stage.Errors;

    /// <summary>The textures drawn in the last frame, in draw order, such as "effect 30,1030 291x196".</summary>
    public List<string> DrawnTextures =>
    [
        .. device.Draws.Where(static draw => Names.Contains(draw.MainTexture?.Name)).Select(draw =>
        {
            // Vertices 0 and 2 serve as opposite corners. The y axis is flipped to count from the
            // top edge: in a window 1280 high, a vertex at y 250 is reported as 1030.
            var (min, max) = (draw.Vertices[0].Position, draw.Vertices[2].Position);
            var size = Vector3.Abs(max - min);
            var bounds = FormattableString.Invariant($"{min.X:0.#},{window.Height - min.Y:0.#} {size.X:0.#}x{size.Y:0.#}");
            return $"{draw.MainTexture!.Name} {bounds}";
        }),
    ];

    public void Step(double seconds = 1 / 60.0, int frames = 1) => stage.Step(seconds, frames);

    /// <param name="y">Measured from the top edge.</param>
    public void Tap(float x, float y)
    {
        foreach (var kind in (WindowEventKind[])[WindowEventKind.PointerPressed, WindowEventKind.PointerReleased])
        {
            // Flips y back to the window's upward axis. Each event gets its own frame, so the
            // press is processed before the release arrives.
            window.Push(new WindowEvent(kind, x, window.Height - y));
            Step();
        }
    }

    public void Dispose()
    {
        // The stage goes first because it was given the device and the window.
        stage.Dispose();
        device.Dispose();
        window.Dispose();
    }
}
