using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Sprites, materials and red dots of elements, which load asynchronously.</summary>
public sealed class ElementGraphicsTests : IDisposable
{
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

    Image Picture => panel.GetElement("a")!.Object.Get<Image>()!;

    [Fact]
    public void Late_sprite_never_replaces_a_newer_one_and_all_are_released()
    {
        Assert.NotNull(Picture);
        UITextureResFactory.Instance.OrderSpriteRes("tex_a/red", 0, static (_, _) => { });
        stage.Stage.Step(frames: 2);
        panel.SetImageSpriteByID("a", "tex_b/green");
        Assert.Equal(0, Picture.Color.A);
        // This atlas is already loaded, so its callback runs before the earlier request's.
        panel.SetImageSpriteByID("a", "tex_a/blue");
        Assert.Equal(("blue", 1), (Picture.Sprite?.Name, Picture.Color.A));
        stage.Stage.Step(frames: 2);
        Assert.Equal("blue", Picture.Sprite?.Name);
        panel.SetImageSpriteByID("a", "tex_b/green");
        Assert.Equal(("green", 1u, 1u), (Picture.Sprite?.Name, RefCountOf("tex_a"), RefCountOf("tex_b")));
        panel.SetImageSpriteByID("a", "tex_c/missing");
        panel.SetImageSpriteByID("a", "nonsense");
        stage.Stage.Step(frames: 2);
        Assert.Equal(0, Picture.Color.A);
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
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
    public void Last_gray_setting_wins(string wishes, int held)
    {
        foreach (var wish in wishes.Split(' '))
        {
            if (wish == "wait") stage.Stage.Step(frames: 2);
            else panel.SetChangeState("a", wish == "gray" ? UIComponent.STATE_GRAY : 0);
        }
        stage.Stage.Step(frames: 2);
        Assert.Equal(held > 0, Picture.Material != null);
        Assert.Equal(held, MaterialLab.Instance.GetResLoader(Gray)!.RefCount);
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        Assert.Equal(0, MaterialLab.Instance.GetResLoader(Gray)!.RefCount);
    }

    [Fact]
    public void Colour_is_multiplied_by_the_panel_colour_and_a_temporary_colour_is_not_stored()
    {
        var element = panel.GetElement("a")!;
        panel.PanelColor = new Color(0.5f, 1, 1, 0.5f);
        element.SetColor(new Color(1, 1, 0), isTemp: false);
        Assert.Equal(new Color(0.5f, 1, 0, 0.5f), Picture.Color);
        element.SetColor(Color.Black, isTemp: true);
        element.SetAlpha(0.25f);
        Assert.Equal((new Color(0, 0, 0, 0.25f), new Color(1, 1, 0)), (element.GetColor(false), element.GetColor(true)));
        element.UpdateColor(null);
        Assert.Equal(new Color(0.5f, 1, 0, 0.5f), Picture.Color);
    }

    [Fact]
    public void Text_is_set_verbatim()
    {
        Config.isReplaceBlank = true;
        var text = panel.GetElement("t")!.Object.Get<Text>()!;
        panel.SetTextByID("t", "{0} %s ]]></color> 你 \ud83d");
        Assert.Equal("{0}\u00A0%s\u00A0]]></color>\u00A0你\u00A0\ud83d", text.Content);
        panel.SetTextByID("t", null);
        panel.SetTextByID("a", "no text");
        stage.Stage.Step(frames: 2);
        Assert.NotEqual("", text.Content);
        Assert.Empty(stage.Stage.Errors);
    }

    [Fact]
    public void Red_dot_shows_its_count_and_is_reused_with_its_sprite()
    {
        var sprite = ("common_img_tippoint", "sprite", SpriteFormat.Write("ui/texture/rtex_main", default, default, default));
        stage.Content.Install("ui/texture/rtex_main.bndl", ("rtex_main", "texture", stage.Content.Texture()), sprite);
        panel.SetPoint("a", [1]);
        stage.Stage.Step(frames: 2);
        Assert.Equal("img_red", Seen());
        panel.SetPoint("a", [1, 5]);
        Assert.Equal("img_red 5", Seen());
        panel.SetPoint("a", [0, 5]);
        Assert.Equal("", Seen());
        panel.Recycle();
        Assert.Equal(0u, RefCountOf());
        panel.ReUse(null, null);
        panel.SetPoint("a", [1, -3]);
        Assert.Equal(("img_red", 1u), (Seen(), RefCountOf()));

        string Seen() => string.Join(' ', panel.GetElement("a")!.Object.GetAll<Graphic>()[1..].Select(Name)).Trim();

        static string Name(Graphic shown) => shown switch
        {
            Text text => text.Content,
            Image { Enabled: true, Sprite: not null } => shown.Object.Name,
            _ => "",
        };

        static uint RefCountOf() => UITextureResFactory.Instance.GetTexRes("rtex_main")!.RefCount;
    }
}
