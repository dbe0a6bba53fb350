using Vorn.Engine;
using Vorn.Gallery.Sheets;

namespace Vorn.Gallery;

/// <summary>One page of the gallery.</summary>
abstract class Sheet : Component
{
    /// <summary>The area between the title and the navigation bar, in screen pixels.</summary>
    public static readonly Rect Bounds = new(50, 130, 620, 1000);

    /// <summary>True while the sheet uses the arrow keys itself, so they must not switch sheets.</summary>
    public virtual bool UsesArrowKeys => false;

    /// <summary>True for a sheet that is shown without paper, title and navigation bar, as the game would show it.</summary>
    public virtual bool IsFullScreen => false;

    /// <summary>The command-line arguments after the sheet's name, such as the figure to show.</summary>
    public IReadOnlyList<string> Arguments { get; set; } = [];

    /// <param name="area">The UI node that covers <see cref="Bounds"/>.</param>
    public abstract void Build(Transform area);
}

/// <param name="Name">The command-line argument that opens the gallery at this sheet.</param>
/// <param name="Seal">The single character shown on the red seal beside the title.</param>
sealed record SheetEntry(string Name, string Seal, string Title, string Subtitle, Func<Sheet> Make);

/// <summary>Shows one sheet at a time, with its title and a navigation bar.</summary>
sealed class SheetBrowser : Component
{
    public const int Width = 720, Height = 1280;

    public static readonly SheetEntry[] Sheets =
    [
        new("porcelain", "瓷", "青花", "a lit mesh under two cameras", static () => new MeshSheet()),
        new("patterns", "窗", "花窗", "sliced, tiled and filled", static () => new ImageSheet()),
        new("gate", "门", "月门", "masks in masks", static () => new MaskSheet()),
        new("writing", "文", "桃源", "texts, wrapped and measured", static () => new TextSheet()),
        new("letter", "信", "书信", "click a field, and type", static () => new InputFieldSheet()),
        new("valley", "谷", "桃源", "a run through the valley", WalkSheet.Valley),
        new("cave", "洞", "石洞", "a run through the cave", WalkSheet.Cave),
        new("arena", "擂", "剑台", "the arena, from its two cameras", static () => new ArenaSheet()),
        new("terrace", "台", "高台", "the login scene", static () => new TerraceSheet()),
        new("scenery", "景", "山石", "rocks, trees and buildings", static () => new ScenerySheet()),
        new("figures", "人", "群像", "every figure playing every clip", static () => new FigureSheet()),
        new("poses", "舞", "身法", "one clip as a strip of poses", static () => new PoseStripSheet()),
        new("portrait", "像", "肖像", "one figure, as close as at the login", static () => new PortraitSheet()),
        new("effects", "墨", "笔意", "every effect, in turn", static () => new EffectSheet()),
        new("marks", "印", "印记", "preloaded materials and post effects", static () => new MarkSheet()),
        new("abacus", "算", "算盘", "2,000 texts that change in every frame", static () => new TextStressSheet()),
    ];

    SceneObject? root;
    int index;

    public Sheet Sheet { get; private set; } = null!;

    // A sheet's 3D cameras render between these two.
    Camera BackgroundCamera => field ??= AddCamera("paper", -10, CameraClear.Color);

    Camera ForegroundCamera => field ??= AddCamera("ink", 10, CameraClear.DepthOnly);

    public void Show(int next, params IReadOnlyList<string> arguments)
    {
        index = (next + Sheets.Length) % Sheets.Length;
        root?.DestroyNow();
        root = App.World.Create("sheet");
        Sheet = (Sheet)root.Add(Sheets[index].Make());
        Sheet.Arguments = arguments;
        var canvas = AddCanvas(ForegroundCamera);
        if (!Sheet.IsFullScreen)
        {
            AddCanvas(BackgroundCamera)
                .PutImage("frame", new Rect(12, 12, Width - 24, Height - 24), Art.Common("panel"), ImageType.Sliced);
            AddTitle(canvas, Sheets[index]);
            AddNavigationBar(canvas);
        }
        Sheet.Build(canvas.Put("area", Sheet.Bounds));
    }

    protected override void OnCreated() => Art.Open(App);

    protected override void OnUpdate()
    {
        if (Sheet.UsesArrowKeys) return;
        if (App.Input.WentDown(Key.RightArrow)) Show(index + 1);
        else if (App.Input.WentDown(Key.LeftArrow)) Show(index - 1);
    }

    static void AddTitle(Transform canvas, SheetEntry sheet)
    {
        canvas.PutImage("seal", new Rect(60, 1146, 72, 72), Art.Sprite("seal"));
        var seal = canvas.PutText(new Rect(60, 1146, 72, 72), 44, sheet.Seal, TextAnchor.MiddleCenter);
        seal.Color = Palette.Paper;
        seal.Style = FontStyle.Bold;
        canvas.PutText(new Rect(150, 1172, 500, 50), 42, sheet.Title).Style = FontStyle.Bold;
        canvas.PutText(new Rect(152, 1142, 500, 28), 20, sheet.Subtitle).Color = Palette.WetInk;
    }

    void AddNavigationBar(Transform canvas)
    {
        var back = canvas.PutButton("back", new Rect(60, 48, 110, 60), () => Show(index - 1));
        var forward = canvas.PutButton("forward", new Rect(550, 48, 110, 60), () => Show(index + 1));
        back.Transform.PutImage("arrow", new Rect(75, 10, 40, 40), Art.Common("arrow")).Transform.LocalScale = new(-1, 1, 1);
        forward.Transform.PutImage("arrow", new Rect(35, 10, 40, 40), Art.Common("arrow"));
        var start = (Width / 2f) - (Sheets.Length * 15);
        for (var i = 0; i < Sheets.Length; i++)
        {
            var mark = canvas.PutImage("mark", new Rect(start + (i * 30) + 9, 73, 12, 12), Art.Sprite("moon"));
            mark.Color = i == index ? Palette.Cinnabar : Palette.WornPaper;
        }
    }

    Transform AddCanvas(Camera camera)
    {
        var canvas = App.World.Create("canvas", root!.Transform).Add<Canvas>();
        canvas.Camera = camera;
        canvas.SortingOrder = (int)camera.Depth;
        return canvas.Transform;
    }

    Camera AddCamera(string name, float depth, CameraClear clear)
    {
        var camera = App.World.Create(name, Transform).Add<Camera>();
        camera.Depth = depth;
        camera.Clear = clear;
        camera.Background = Palette.Paper;
        camera.Layers = Layers.UI;
        return camera;
    }
}
