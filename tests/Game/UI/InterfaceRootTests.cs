/*
 * Checks the foundation that panels are built on: screen scaling, cameras, templates, child
 * search, touch areas inside cells and the request pool. Each test gets a fresh PanelStage, which
 * installs panel descriptions, opens them and is disposed afterwards. The tests act through the UI
 * singletons, so they share that stage's world and depend on its disposal to start clean.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class InterfaceRootTests : IDisposable
{
    readonly PanelStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The screen is given as width then height, but the expected size as height then width. For
    /// 1536 x 2048 the factor is 2048 / 1280 = 1.6, and 720 * 1.6 gives a width close to 1152.
    /// </summary>
    [Theory]
    [InlineData(720, 1280, 0, 1280, 720, 1)]
    [InlineData(1080, 1920, 0, 1920, 1080, 1.5)]
    [InlineData(1080, 2340, 0, 1920.024, 1080, 1.5033)]
    [InlineData(1080, 2340, 80, 1920.024, 1080, 1.5033)]
    [InlineData(1536, 2048, 0, 2048, 1151.986, 1.6)]
    [InlineData(750, 1334, 0, 1334, 750, 1.04219)]
    [InlineData(1280, 720, 0, 720, 404.995, 0.5625)]
    public void Reference_resolution_scales_to_any_screen(
        int screenWidth, int screenHeight, int banner, double height, double width, double factor)
    {
        var fit = ScreenFit.Of(screenWidth, screenHeight, banner);
        Assert.Equal(height, fit.Height, 0.01);
        Assert.Equal(width, fit.Width, 0.01);
        Assert.Equal(factor, fit.Factor, 0.0001);
    }

    [Fact]
    public void Story_uses_its_own_camera_and_restores_the_screen_afterwards()
    {
        stage.Install("bag");
        var panel = stage.Open("bag");
        var canvas = panel.GameObj!.Get<Canvas>()!;
        var usual = UIRoot.Instance.UICam;
        // The camera sits at the middle of a 720 x 1280 area.
        Assert.Equal((usual, new Vector3(360, 640, 0)), (canvas.Camera, usual.Transform.Position));
        panel.ChangeCanvasCamer(UIRoot.ECameraType.Story);
        // The repeated call must not lose track of the usual camera or leave a second story
        // camera, which the last two checks would reveal.
        panel.ChangeCanvasCamer(UIRoot.ECameraType.Story);
        Assert.False(usual.Enabled);
        Assert.Equal("UI_Story_Cam", canvas.Camera!.Object.Name);
        UIRoot.Instance.SetCameraType(UIRoot.ECameraType.Normal, null);
        Assert.True(usual.Enabled);
        Assert.Null(stage.App.World.Find("GameRoot_UI/UI_Story_Cam"));
    }

    [Fact]
    public void Full_screen_panel_disables_the_world_camera_until_closed()
    {
        var world = stage.App.World.Create("world").Add<Camera>();
        // The tag has to be set before the panel opens, because it marks this camera as the one
        // that shows the world.
        world.Tag = Camera.MainTag;
        stage.Install("bg", PanelStage.Element("image_1", ""));
        stage.Open("bg");
        Assert.Equal((false, true), (world.Enabled, UIManager.Instance.IsFullScreenUIOpen()));
        // The UI camera must stay on, or the full-screen panel itself would not be drawn.
        Assert.True(UIRoot.Instance.UICam.Enabled);
        NotificationManager.Instance.PostCommand("FULL_SCREEN_UI_OPEN");
        NotificationManager.Instance.PostCommand("FULL_SCREEN_UI_CLOSE");
        // Full-screen mode was already on before the open command, yet a single close ends it, so
        // openings are not added up.
        Assert.Equal((true, false), (world.Enabled, UIManager.Instance.IsFullScreenUIOpen()));
    }

    [Fact]
    public void Loading_templates_twice_changes_and_leaks_nothing()
    {
        var template = UIManager.Instance.GetElemPrefab("image_1");
        UIManager.Instance.OnHotResUpdateCompleted();
        stage.Stage.Step(frames: 3);
        Assert.Same(template, UIManager.Instance.GetElemPrefab("image_1"));
        // A reference count of 1 after the second load means that it took no additional hold on
        // the bundle. A count of 2 would keep the bundle in memory after Destroy.
        Assert.Equal(1, UIComplLab.Instance.GetResLoader("ui/style/image_1.bndl")!.RefCount);
        Assert.Equal(1, ScriptableObjLab.Instance.GetResLoader("ui/styleconfig/style.bndl")!.RefCount);
        UIManager.Instance.Destroy();
        Assert.Equal(0, ScriptableObjLab.Instance.GetResLoader("ui/styleconfig/style.bndl")!.RefCount);
        Assert.Null(UIManager.Instance.GetElemPrefab("image_1"));
    }

    [Fact]
    public void A_locked_graphic_stays_hidden_and_takes_its_last_colour_when_unlocked()
    {
        var image = UIRoot.Instance.AddCanvas(stage.App.World.Create("canvas"), 0).Object.Add<Image>();
        UIGraphicLoadLock.Lock(image);
        // The colour is set while the lock is held. The graphic stays transparent but has to
        // remember this value, since Unlock applies it instead of the colour from before the lock.
        image.Color = new Color(1, 0, 0);
        Assert.Equal(0, image.Color.A);
        UIGraphicLoadLock.Unlock(image);
        Assert.Equal(new Color(1, 0, 0), image.Color);
    }

    /// <summary>
    /// The tree is root with children a and b, where a holds c and b, and c holds d. "b" finds
    /// root/b although a, which has its own b, was created first, so depth decides. In "a/d" each
    /// part is searched at any depth below the previous match, which reaches d through c. "b/d"
    /// fails because root/b has no children.
    /// </summary>
    [Theory]
    [InlineData("b", "root/b")]
    [InlineData("c", "root/a/c")]
    [InlineData("a/d", "root/a/c/d")]
    [InlineData("b/d", null)]
    [InlineData(".", "root")]
    public void Child_search_returns_the_nearest_match_by_name(string id, string? path)
    {
        var root = stage.App.World.Create("root").Transform;
        var a = stage.App.World.Create("a", root).Transform;
        stage.App.World.Create("b", root);
        stage.App.World.Create("d", stage.App.World.Create("c", a).Transform);
        stage.App.World.Create("b", a);
        var found = MyUITools.FindChild(root, id);
        Assert.Equal(path == null ? null : stage.App.World.Find(path)!.Transform, found);
        // A failed search logs one error in addition to returning null.
        Assert.Equal(path == null ? 1 : 0, stage.Stage.Errors.Count());
    }

    [Fact]
    public void Cell_buttons_are_distinguished_at_any_count()
    {
        // The first button has an empty ID, so a touch on it has nothing to report. The doubled
        // dollar sign lets the JSON keep its single braces, with double braces marking inserted
        // values.
        static string Button(int i) => $$"""
            "elemType": "button_1", "customId": "{{(i == 0 ? "" : $"b{i}")}}", "rtCompData": { "isInited": true,
              "position": [{{i * 10}}, 0, 0], "deltaSize": [10, 10], "pivot": [0, 0], "scale": [1, 1, 1] }
            """;
        stage.Install("cell", [.. Enumerable.Range(0, 20).Select(Button)]);
        var cell = stage.Open("cell", asCell: true);
        cell.SetGOPos(new Vector2(100, 0));
        var buttons = new ElementTriggerAeraContainer();
        buttons.Init(cell);
        string? At(float x) => buttons.CheckIfElementTriggerUpActive(new Vector2(x, 5));
        // The cell starts at 100 and the buttons are 10 wide, so b1 covers 110 to 120 and b19
        // covers 290 to 300. 305 lies past the last one.
        Assert.Equal([null, "b1", "b19", null], [At(105), At(115), At(295), At(305)]);
        cell.SetIDActive("b19", false);
        cell.GetElement("b1")!.SetPosition(500, 0, adaptResolution: false, directly: true);
        // The touch area is worked out separately from the element's position, so it is rebuilt
        // after the move. b1 then covers 600 to 610.
        buttons.ReInitElementTriggerAera("b1");
        Assert.Equal([null, "b1", null], [At(115), At(605), At(295)]);
        buttons.Destroy();
        Assert.Null(At(605));
    }

    [Fact]
    public void Cell_button_inside_another_element_is_hit_where_it_is_drawn()
    {
        static string At(int x, string more) => $$"""
            {{more}}, "rtCompData": { "isInited": true, "position": [{{x}}, 0, 0], "deltaSize": [10, 10],
              "anchorMin": [0.5, 0.5], "anchorMax": [0.5, 0.5], "pivot": [0.5, 0.5], "scale": [1, 1, 1] }
            """;
        stage.Install(
            "cell", At(100, "\"elemType\": \"image_1\", \"customId\": \"board\""),
            At(20, "\"elemType\": \"button_1\", \"customId\": \"b\", \"parentId\": \"0\""));
        var cell = stage.Open("cell", asCell: true);
        cell.SetGOPos(new Vector2(50, 0));
        var buttons = new ElementTriggerAeraContainer();
        buttons.Init(cell);
        // The button's centre is at 50 + 100 + 20 = 170: cell, board and its own offset. 70 is
        // where it would be if the board's offset were left out.
        Assert.Equal((null, "b"), (Hit(70), Hit(170)));
        cell.SetIDActive("board", false);
        // Hiding the board also takes its child out of reach once the areas have been updated.
        buttons.Update();
        Assert.Null(Hit(170));

        string? Hit(float x) => buttons.CheckIfElementTriggerUpActive(new Vector2(x, 0));
    }

    [Fact]
    public void Cell_requests_are_pooled()
    {
        var pool = UIManager.Instance.UIPool;
        var request = pool.GetDDataUpdateReq();
        Assert.Equal(0, request.opertateType);
        request.SetChangeImageReq("icon", "tex_a/red");
        pool.EnterPool(request);
        var again = pool.GetDDataUpdateReq();
        // Returning a request resets only its type, to -1, and the old ID and content are still
        // there on reuse. Whoever takes a request from the pool must therefore set the fields it
        // relies on.
        Assert.Equal((-1, "icon", "tex_a/red"), (again.opertateType, again.compID, again.compContent));
        Assert.Equal([0, 1], [pool.GetBuffInfo().poolIndex, pool.GetBuffInfo().poolIndex]);
    }
}
