/*
 * Checks the image-based widgets: bars with a trail, images that follow a state, progress bars,
 * scroll views and raw images. Each test opens a small panel in a WidgetStage, calls the view as
 * game code would, steps some frames so that loading and animation can proceed, and then reads the
 * result from the material, the graphic or the element's rectangle. Animated values are compared
 * after a fixed number of frames or seconds, so changing a duration in a widget changes the
 * expected numbers.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class ImageAndBarTests : IDisposable
{
    const string Bar = """ "imageCompData": { "isInited": true, "color": "#ffffff", "matName": "mat_bar" } """;

    readonly WidgetStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Bar_drops_immediately_with_a_trail_and_rises_with_it()
    {
        var panel = stage.Open(PanelStage.Element("image_1", "a", Bar), PanelStage.Element("image_1", "b", Bar));
        var bar = (ImageView)panel.GetElement("a")!;
        Assert.Equal("0.00 1.00", Look());
        bar.SetPercentSize(0.6f);
        // The first number is the bar and the second its trail. The bar drops within the call,
        // while the trail waits for frames.
        Assert.Equal("0.60 1.00", Look());
        stage.Stage.Step(seconds: 0.1);
        // After 0.1 seconds the trail is halfway from 1.0 to 0.6.
        Assert.Equal("0.60 0.80", Look());
        // The trail restarts from the bar's previous value.
        bar.SetPercentSize(0.4f);
        stage.Stage.Step(seconds: 0.1);
        // Halfway from 0.6 to 0.4. Had the trail carried on from 0.8, it would be at 0.60 here.
        Assert.Equal("0.40 0.50", Look());
        bar.SetPercentSize(0.8f);
        stage.Stage.Step();
        // When the value rises, the trail does not lag behind: both reach 0.8 within one frame.
        Assert.Equal("0.80 0.80", Look());
        // Null counts as zero. The 120 frames give the trail ample time to catch up.
        bar.SetPercentSize(null);
        stage.Stage.Step(frames: 120);
        Assert.Equal("0.00 0.00", Look());
        // Both bars were assigned the same material.
        Assert.Equal(1, ((ImageView)panel.GetElement("b")!).GetImageMaterial()!.GetFloat("_Float3"));

        string Look() => string.Create(
            CultureInfo.InvariantCulture,
            $"{bar.GetImageMaterial()!.GetFloat("_Float1"):F2} {bar.GetImageMaterial()!.GetFloat("_Float3"):F2}");
    }

    [Fact]
    public void Image_uses_the_sprite_of_its_state_and_that_sprite_size()
    {
        const string Presets = """
            "imageCompData": { "isInited": true, "color": "#ffffff" },
            "presetDataList": [{ "presetId": 2, "spriteName": "tex_a/red" }, { "presetId": 3, "spriteName": "tex_a/blue" }]
            """;
        var image = stage.Open<ImageView>("image_1", Presets);
        image.SetNativeSize(true);
        image.SetColorByString("no colour");
        // No state has been chosen yet, so the native size leaves the element at 100 x 50, and a
        // colour that cannot be parsed leaves it white.
        Assert.Equal((new Vector2(100, 50), Color.White), (image.GetSize(), image.GetColor(true)));
        // No frame passes between the calls, so an earlier request must not overwrite a later one.
        // State 7 has no preset and keeps the sprite of state 2.
        foreach (var state in new[] { 3, 2, 7 }) image.SetChangeState(state);
        stage.Stage.Step(frames: 2);
        var graphic = image.Object.Get<Image>()!;
        Assert.Equal("red", graphic.Sprite?.Name);
        graphic.Sprite = new Sprite(new Texture2D(4, 4), new Rect(0, 0, 3, 2), default);
        // The size comes from the sprite's 3 x 2 rectangle and not from its 4 x 4 texture.
        image.SetNativeSize(true);
        image.SetColorByString("#ff000080");
        Assert.Equal((new Vector2(3, 2), 1), (image.GetSize(), image.GetColor(true).R));
    }

    /// <summary>After "gently", each "step" is one frame of animation. Values above 1 wrap around.</summary>
    [Theory]
    [InlineData("0.5", 0.5f)]
    [InlineData("1", 1)]
    [InlineData("1.25", 0.25f)]
    [InlineData("2", 0)]
    [InlineData("1 gently 0.5 step", 0.05f)]
    [InlineData("1 gently 0.5 all", 0.5f)]
    [InlineData("0.8 gently 1.2 step step step step step step", 0.04f)]
    [InlineData("0.8 gently 1.2 all", 0.2f)]
    [InlineData("0.3 gently 1 all", 1)]
    [InlineData("0 gently 1 step 0.5 all", 0.5f)]
    public void Progress_bar_shows_a_fraction(string calls, float fraction)
    {
        var panel = stage.Open(
            PanelStage.Element("progressbar", "bar", "\"elemId\": \"bar\""),
            PanelStage.Element("image_1", "front", $"\"parentId\": \"bar\", {PanelStage.Image}"),
            PanelStage.Element("image_1", "mark", "\"parentId\": \"bar\", \"elemOrder\": 1"));
        var (bar, gently) = ((ProgressBarElem)panel.GetElement("bar")!, false);
        foreach (var call in calls.Split(' '))
        {
            // Once "gently" is read, values are animated over ten frames, so "all" with its 12
            // frames runs past the end. From 0.8 to 1.2, six frames cover 0.24 and reach 1.04,
            // shown as 0.04. A lower target fills again from zero: from 1 to 0.5, one frame shows
            // 0.05.
            if (call == "gently") gently = true;
            else if (call is "step" or "all") stage.Stage.Step(frames: call == "all" ? 12 : 1);
            else bar.SetPercent(float.Parse(call, CultureInfo.InvariantCulture), gently && !calls.Contains($"step {call}"));
        }
        // The bar is 100 wide. The front image is resized to the fraction, while the mark is moved
        // to the same x.
        Assert.Equal(100 * fraction, panel.GetElement("front")!.GetSize().X, 0.01f);
        Assert.Equal(100 * fraction, panel.GetElement("mark")!.GetPosition(false).X, 0.01f);
        Assert.Empty(stage.Stage.Errors);
    }

    [Fact]
    public void Progress_bar_keeps_values_set_before_loading_and_reports_a_missing_image()
    {
        var panel = stage.Open(PanelStage.Element("progressbar", "bar"));
        Assert.Equal("进度条组件构造错误(pnlCid:bag elemCid:bar)", Assert.Single(stage.Stage.Errors));
        // With no image child to resize, the call and the following frame only have to complete
        // without throwing.
        panel.SetProgress("bar", 0.5f);
        stage.Stage.Step();
    }

    /// <summary>Children of these sizes in a 100 x 50 view, dragged far to the top right.</summary>
    [Theory]
    [InlineData(100, 150, 0, 50)]
    [InlineData(60, 50, 20, 0)]
    [InlineData(300, 50, -100, 0)]
    public void A_scroll_view_moves_its_child_within_bounds(float width, float height, float right, float up)
    {
        var panel = stage.Open(
            PanelStage.Element("scrollview_1", "view", "\"elemId\": \"view\""),
            PanelStage.Element("image_1", "child", "\"parentId\": \"view\""));
        var (view, child) = ((ScrollView)panel.GetElement("view")!, panel.GetElement("child")!);
        // There is no child to move yet, so this call must neither throw nor affect the later
        // position.
        view.MoveContentX(5);
        view.SetChild(child);
        view.SetChildSize(new Vector2(width, height));
        view.StartMoveContent(new Vector2(10, 10));
        view.MoveContentX(900);
        view.MoveContentY(900);
        stage.Stage.Step();
        // The drag goes far past the limits, so the result is the limit itself. For x it is half
        // of the view's width minus the child's: (100 - 60) / 2 = 20 and (100 - 300) / 2 = -100.
        // For y it is half of the child's height minus the view's: (150 - 50) / 2 = 50.
        Assert.Equal(new Vector2(right, up), child.Transform.Rect!.Position);
        view.ResetChildPos();
        stage.Stage.Step();
        Assert.Equal(Vector2.Zero, child.Transform.Rect.Position);
    }

    [Fact]
    public void Raw_image_is_transparent_without_a_texture()
    {
        var image = stage.Open<RawImageView>("rawimage_1");
        image.SetRawImageProp([90, 80, 0]);
        stage.Stage.Step(frames: 2);
        image.Hide();
        image.Show();
        // Neither showing the view again nor giving it an alpha may make it visible while it has
        // no texture, as it would be drawn as a plain rectangle.
        image.SetAlpha(0.5f);
        Assert.Equal(Color.Clear, image.Object.Get<RawImage>()!.Color);
    }

    /// <summary>The texture goes to the next preview, which may have the same size.</summary>
    [Fact]
    public void Preview_that_has_ended_shows_nothing_of_the_next_one()
    {
        var panel = stage.Open(PanelStage.Element("rawimage_1", "a"), PanelStage.Element("rawimage_1", "b"));
        var (first, second) = (panel.GetRawImageViewByID("a")!, panel.GetRawImageViewByID("b")!);
        foreach (var view in new[] { first, second })
        {
            // An entity, with width and height.
            view.SetRawImageProp([64, 64, 3, 1, 0]);
            stage.Stage.Step(frames: 2);
            Assert.NotNull(view.Object.Get<RawImage>()!.Texture);
            // Ended before the second preview starts, so a texture reference left in the first
            // view would show the second one's picture.
            if (view == first) view.EndRawImageRender();
        }
        var ended = first.Object.Get<RawImage>()!;
        Assert.Equal((null, Color.Clear), (ended.Texture, ended.Color));
    }
}
