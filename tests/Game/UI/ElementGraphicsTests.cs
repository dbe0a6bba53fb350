/*
 * Checks that panel elements show the right graphics although sprites and materials load over
 * several frames, and that every reference taken is given back. The constructor opens a panel with
 * an image "a" and a text "t", and installs an atlas and a gray material that load on first use.
 * Tests interleave requests with stage steps, where two frames are enough for a load to finish.
 * They then compare what is visible with the reference counts of the atlas or material.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Sprites, materials and red dots of elements, which load asynchronously.</summary>
public sealed class ElementGraphicsTests : IDisposable
{
    /// <summary>
    /// Serves both to install the material and to look up its loader, so the two must stay the same
    /// path.
    /// </summary>
    const string Gray = "ui/mat/mat_image_gray.bndl";

    readonly PanelStage stage = new();
    readonly UICompInstance panel;

    public ElementGraphicsTests()
    {
        stage.Install(
            "bag", PanelStage.Element("image_1", "a", PanelStage.Image),
            PanelStage.Element("text_1", "t", PanelStage.Text));
        panel = stage.Open("bag");
        var sprite = ("green", "sprite", SpriteFormat.Write("ui/texture/tex_b", default, default, default));
        stage.Content.Install("ui/texture/tex_b.bndl", ("tex_b", "texture", stage.Content.Texture()), sprite);
        stage.Content.Install(Gray, ("mat_image_gray", "material", """{ "shader": "Interface" }"""u8.ToArray()));
    }

    public void Dispose() => stage.Dispose();

    Image ImageOfA => panel.GetElement("a")!.Object.Get<Image>()!;

    [Fact]
    public void Late_sprite_never_replaces_a_newer_one_and_all_are_released()
    {
        Assert.NotNull(ImageOfA);
        // Loads tex_a in advance and keeps one reference to it for the rest of the test.
        UITextureResFactory.Instance.OrderSpriteRes("tex_a/red", 0, static (_, _) => { });
        stage.Stage.Step(frames: 2);
        panel.SetImageSpriteByID("a", "tex_b/green");
        // While its sprite is loading, the image is made transparent instead of showing a stale or
        // blank picture.
        Assert.Equal(0, ImageOfA.Color.A);
        // This atlas is already loaded, so its callback runs before the earlier request's.
        panel.SetImageSpriteByID("a", "tex_a/blue");
        Assert.Equal(("blue", 1), (ImageOfA.Sprite?.Name, ImageOfA.Color.A));
        stage.Stage.Step(frames: 2);
        // The load of green has finished by now, but blue was requested later and must stay.
        Assert.Equal("blue", ImageOfA.Sprite?.Name);
        panel.SetImageSpriteByID("a", "tex_b/green");
        // The image has let go of tex_a, whose remaining reference is the one ordered at the
        // start; tex_b is held once although it was requested twice.
        Assert.Equal(("green", 1u, 1u), (ImageOfA.Sprite?.Name, RefCountOf("tex_a"), RefCountOf("tex_b")));
        panel.SetImageSpriteByID("a", "tex_c/missing");
        panel.SetImageSpriteByID("a", "nonsense");
        stage.Stage.Step(frames: 2);
        // A missing atlas and a name without a separator both leave the image transparent.
        Assert.Equal(0, ImageOfA.Color.A);
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        // Destroying the panel releases only what its elements held, so tex_a keeps its first
        // reference.
        Assert.Equal((1u, 0u), (RefCountOf("tex_a"), RefCountOf("tex_b")));

        static uint RefCountOf(string atlas) => UITextureResFactory.Instance.GetTexRes(atlas)!.RefCount;
    }

    /// <summary>The last call wins, even if the material finishes loading afterwards.</summary>
    [Theory]
    [InlineData("gray", 1)]
    [InlineData("gray gray", 1)]
    [InlineData("gray plain", 0)]
    [InlineData("gray plain gray", 1)]
    [InlineData("gray wait plain", 0)]
    [InlineData("gray wait gray wait gray", 1)]
    public void Last_gray_setting_wins(string steps, int held)
    {
        // Without a "wait", steps run while the material is still loading. "gray plain" therefore
        // tests a cancelled load, and "gray gray" tests that a repeated request takes just one
        // reference.
        foreach (var step in steps.Split(' '))
        {
            if (step == "wait") stage.Stage.Step(frames: 2);
            else panel.SetChangeState("a", step == "gray" ? UIComponent.STATE_GRAY : 0);
        }
        stage.Stage.Step(frames: 2);
        Assert.Equal(held > 0, ImageOfA.Material != null);
        // The count must be 1 or 0 however many times gray was set, since a surplus reference
        // would never be released.
        Assert.Equal(held, MaterialLab.Instance.GetResLoader(Gray)!.RefCount);
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        Assert.Equal(0, MaterialLab.Instance.GetResLoader(Gray)!.RefCount);
    }

    /// <summary>A list cell's object is destroyed with the list, before the cell's panel.</summary>
    [Fact]
    public void Material_is_released_even_if_the_scene_object_was_destroyed_first()
    {
        panel.SetChangeState("a", UIComponent.STATE_GRAY);
        stage.Stage.Step(frames: 2);
        // The image is gone before the panel is destroyed, so the release cannot depend on
        // reaching the scene object.
        panel.GameObj!.DestroyNow();
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        Assert.Equal(0, MaterialLab.Instance.GetResLoader(Gray)!.RefCount);
    }

    [Fact]
    public void Colour_is_multiplied_by_the_panel_colour_and_a_temporary_colour_is_not_stored()
    {
        var element = panel.GetElement("a")!;
        panel.PanelColor = new Color(0.5f, 1, 1, 0.5f);
        element.SetColor(new Color(1, 1, 0), isTemp: false);
        // Multiplied per channel: (1, 1, 0, 1) by (0.5, 1, 1, 0.5) gives (0.5, 1, 0, 0.5).
        Assert.Equal(new Color(0.5f, 1, 0, 0.5f), ImageOfA.Color);
        element.SetColor(Color.Black, isTemp: true);
        element.SetAlpha(0.25f);
        // GetColor(false) returns the current temporary colour with its changed alpha;
        // GetColor(true) returns the stored one, without the panel's factor.
        Assert.Equal((new Color(0, 0, 0, 0.25f), new Color(1, 1, 0)), (element.GetColor(false), element.GetColor(true)));
        // Without a new colour, the stored one is applied again, which ends the temporary one.
        element.UpdateColor(null);
        Assert.Equal(new Color(0.5f, 1, 0, 0.5f), ImageOfA.Color);
    }

    [Fact]
    public void Text_is_set_verbatim()
    {
        Config.isReplaceBlank = true;
        var text = panel.GetElement("t")!.Object.Get<Text>()!;
        // Placeholders, a closing tag and half of a surrogate pair must pass through unchanged;
        // only the blanks become no-break spaces, because of the setting above.
        panel.SetTextByID("t", "{0} %s ]]></color> 你 \ud83d");
        Assert.Equal("{0}\u00A0%s\u00A0]]></color>\u00A0你\u00A0\ud83d", text.Content);
        panel.SetTextByID("t", null);
        panel.SetTextByID("a", "no text");
        stage.Stage.Step(frames: 2);
        // Null does not turn the label into an empty string, and setting text on the image "a" is
        // ignored without an error.
        Assert.NotEqual("", text.Content);
        Assert.Empty(stage.Stage.Errors);
    }

    [Fact]
    public void Red_dot_shows_its_count_and_is_reused_with_its_sprite()
    {
        var sprite = ("common_img_tippoint", "sprite", SpriteFormat.Write("ui/texture/rtex_main", default, default, default));
        stage.Content.Install("ui/texture/rtex_main.bndl", ("rtex_main", "texture", stage.Content.Texture()), sprite);
        // The first number switches the dot on or off and the second, if given, is its count.
        panel.SetPoint("a", [1]);
        stage.Stage.Step(frames: 2);
        Assert.Equal("img_red", VisibleParts());
        panel.SetPoint("a", [1, 5]);
        Assert.Equal("img_red 5", VisibleParts());
        panel.SetPoint("a", [0, 5]);
        // A first number of 0 hides the count too, even though 5 was passed.
        Assert.Equal("", VisibleParts());
        panel.Recycle();
        // A recycled panel keeps its objects but must give up the atlas.
        Assert.Equal(0u, RefCountOf());
        panel.ReUse(null, null);
        panel.SetPoint("a", [1, -3]);
        // The dot returns without a step, as its sprite is already loaded, and takes one reference
        // again. A negative count is not shown.
        Assert.Equal(("img_red", 1u), (VisibleParts(), RefCountOf()));

        // The first graphic is the element's own image, so it is skipped. Hidden parts yield empty
        // strings, whose separators at the ends are trimmed.
        string VisibleParts() => string.Join(' ', panel.GetElement("a")!.Object.GetAll<Graphic>()[1..].Select(Name)).Trim();

        static string Name(Graphic shown) => shown switch
        {
            Text text => text.Content,
            Image { Enabled: true, Sprite: not null } => shown.Object.Name,
            _ => "",
        };

        static uint RefCountOf() => UITextureResFactory.Instance.GetTexRes("rtex_main")!.RefCount;
    }
}
