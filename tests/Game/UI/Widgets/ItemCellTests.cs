/*
 * Checks how an item cell, a button built from the button_item template, turns an array of twenty
 * numbers into a frame, marks, stars and corner texts. The constructor builds that template from
 * the two name lists, installs the sprites and opens a panel with one cell called a. Tests then
 * set items through the panel and read the result with Look, or look into the child components by
 * index. The same cell is used for several items in a row, since leftovers of the previous item
 * are the main risk.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class ItemCellTests : IDisposable
{
    const string Gray = "ui/mat/mat_image_gray.bndl";

    /// <summary>
    /// The order matters: the cell's root image comes first in GetAll&lt;Image&gt;(), so these
    /// follow from index 1, which puts icon at 2 and the stars at 5 to 8.
    /// </summary>
    static readonly string[] ImageNames =
    [
        "selected", "icon", "ban", "lock", "star0", "star1", "star2", "star3", "order", "arrow", "part", "lefttop", "unknown",
        "glass", "glassbg",
    ];

    /// <summary>
    /// Their content starts as a question mark, so a text that no code has touched can be told from
    /// one that was cleared.
    /// </summary>
    static readonly string[] Texts = ["name", "level", "count", "glassname", "tick"];

    readonly WidgetStage stage;
    readonly UICompInstance panel;

    public ItemCellTests()
    {
        var children = ImageNames.Select(static name => $$"""{ "name": "{{name}}", "Image": {}, "rect": { "size": [20, 20] } }""")
            .Concat(Texts.Select(static name => $$"""{ "name": "{{name}}", "Text": { "size": 20, "content": "?" } }"""));
        stage = new WidgetStage($$"""{ "Image": {}, "children": [{{string.Join(',', children)}}] }""");
        // The sprites share one texture, so its reference count shows whether the cell has let go
        // of all of them.
        var sprite = SpriteFormat.Write("ui/texture/rtex_item", default, default, default);
        string[] sprites = ["bg_square_05", "lock", "ban", "star", "star2", "arrow_up", "arrow_down", "selected_square"];
        stage.Content.Install(
            "ui/texture/rtex_item.bndl",
            [("rtex_item", "texture", stage.Content.Texture()), .. sprites.Select(name => ($"item_{name}", "sprite", sprite))]);
        panel = stage.Open(PanelStage.Element("button_item", "a"));
        stage.Stage.Step(frames: 3);
    }

    public void Dispose() => stage.Dispose();

    ButtonView Button => panel.GetButtonViewByID("a")!;

    /// <summary>
    /// Entries that are not named stay zero, so a test states only the properties it is about.
    /// </summary>
    static int[] Props(params (int Index, int Value)[] set)
    {
        var props = new int[20];
        foreach (var (index, value) in set) props[index] = value;
        return props;
    }

    /// <summary>The sprite names of the visible images.</summary>
    string Look()
    {
        // Sprites are assigned only after loading, so frames must run before the images are read.
        stage.Stage.Step(frames: 2);
        var visible = Button.Object.GetAll<Image>().Where(static image => image is { Enabled: true, Color.A: > 0 });
        return string.Join(' ', visible.Select(static image => image.Sprite?.Name["item_".Length..] ?? "?"));
    }

    /// <summary>The frame for each quality, in square and round cells.</summary>
    [Theory]
    [InlineData(0, "8", "8")]
    [InlineData(1, "0", "0")]
    [InlineData(6, "5", "5")]
    [InlineData(7, "7", "7")]
    [InlineData(9, "9", "9")]
    [InlineData(10, "9", "9")]
    [InlineData(11, "0", "0")]
    [InlineData(16, "5", "5")]
    [InlineData(17, "9", "8")]
    [InlineData(20, "12", "11")]
    [InlineData(100, null, null)]
    public void Each_quality_has_its_frame(int quality, string? square, string? circle)
    {
        Assert.Equal(square, Number("square", new ItemProps(Props((1, quality)))));
        Assert.Equal(circle, Number("circle", new ItemProps(Props((1, quality), (6, 1)))));

        // Removing the prefix leaves just the frame number. A frame of the wrong shape would keep
        // its full path and fail the comparison.
        static string? Number(string shape, ItemProps item) => item.Frame?.Replace($"rtex_item/item_bg_{shape}_0", "");
    }

    [Fact]
    public void Cell_shows_its_props_and_nothing_of_the_previous_item()
    {
        // One entry short of the usual twenty; such an array must raise no error, which the last
        // assertion confirms.
        panel.SetItemICon("a", new int[19]);
        panel.SetItemICon("a", Props((1, 6), (3, 2), (4, 1), (5, 1), (7, 1), (9, 1)));
        panel.SetItemIConSelected("a", 1);
        Assert.Equal("bg_square_05 selected_square ban lock star2 star2 arrow_up", Look());
        // Quality 16 has the same frame as quality 6, so the background stays. Nine stars are
        // requested but the cell has four images, and the ban and lock marks of the previous item
        // must go. The selection is set separately and survives the change.
        panel.SetItemICon("a", Props((1, 16), (3, 9), (4, 1)));
        Assert.Equal("bg_square_05 selected_square star star star star arrow_down", Look());
        // Quality 100 has no frame, so together with the cleared selection nothing remains
        // visible.
        panel.SetItemICon("a", Props((1, 100)));
        panel.SetItemIConSelected("a", 0);
        Assert.Equal("", Look());
        Button.Recycle();
        Assert.Equal(0u, UITextureResFactory.Instance.GetTexRes("rtex_item")!.RefCount);
        Button.OnReuse();
        Assert.Equal("", Look());
        Assert.Empty(stage.Stage.Errors);
    }

    [Fact]
    public void Corner_texts_are_shown_only_when_their_prop_is_set()
    {
        Button.SetText("剑");
        Button.SetRightTopText("9");
        Button.SetOrderText("3");
        // Property 10 decides whether the corner texts stay. Without it, all texts but the name
        // are emptied, including the question marks from the template.
        panel.SetItemICon("a", Props((10, 1)));
        Assert.Equal("剑 9 3 ? ?", LabelTexts());
        panel.SetItemICon("a", Props());
        Assert.Equal("剑    ", LabelTexts());
        var stars = Button.Object.GetAll<Image>()[5..9];
        // The template gives the stars a size of 20 and no position, so the cell itself must set
        // them side by side.
        Assert.Equal([0, 20, 40, 60], stars.Select(star => star.Transform.Position.X - stars[0].Transform.Position.X));

        string LabelTexts() => string.Join(' ', Button.Object.GetAll<Text>().Select(static text => text.Content));
    }

    [Fact]
    public void Icon_follows_the_last_gray_setting_of_the_button()
    {
        var icon = Button.Object.GetAll<Image>()[2];
        // The gray material is still loading during these calls, so switching back and forth must
        // end in the last state however often it was requested.
        foreach (var state in new[] { -1, 0, -1, -1 }) Button.SetChangeState(state);
        stage.Stage.Step(frames: 2);
        Assert.Equal("mat_image_gray", icon.Material?.Name);
        Button.SetChangeState(0);
        Assert.Null(icon.Material);
        // Gray is applied again so that the panel is destroyed while it holds the material, which
        // must then be released.
        Button.SetChangeState(-1);
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        Assert.Equal(0, MaterialLab.Instance.GetResLoader(Gray)!.RefCount);
        Assert.Equal(0, FontLab.Instance.GetResLoader("ui/fnt/fnt_main.bndl")!.RefCount);
    }
}
