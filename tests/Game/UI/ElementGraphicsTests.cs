using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Pictures, materials and dots of elements, which come when they come.</summary>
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
    public void A_late_picture_never_replaces_a_newer_one_and_all_are_given_back()
    {
        Assert.NotNull(Picture);
        UITextureResFactory.Instance.OrderSpriteRes("tex_a/red", 0, static (_, _) => { });
        stage.Stage.Step(frames: 2);
        panel.SetImageSpriteByID("a", "tex_b/green");
        Assert.Equal(0, Picture.Color.A);
        // This atlas is there already, so its answer overtakes the other one.
        panel.SetImageSpriteByID("a", "tex_a/blue");
        Assert.Equal(("blue", 1), (Picture.Sprite?.Name, Picture.Color.A));
        stage.Stage.Step(frames: 2);
        Assert.Equal("blue", Picture.Sprite?.Name);
        panel.SetImageSpriteByID("a", "tex_b/green");
        Assert.Equal(("green", 1u, 1u), (Picture.Sprite?.Name, Held("tex_a"), Held("tex_b")));
        panel.SetImageSpriteByID("a", "tex_c/missing");
        panel.SetImageSpriteByID("a", "nonsense");
        stage.Stage.Step(frames: 2);
        Assert.Equal(0, Picture.Color.A);
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        Assert.Equal((1u, 0u), (Held("tex_a"), Held("tex_b")));

        static uint Held(string atlas) => UITextureResFactory.Instance.GetTexRes(atlas)!.RefCount;
    }

    /// <summary>The last wish counts, also when the material comes after it.</summary>
    [Theory]
    [InlineData("gray", 1)]
    [InlineData("gray gray", 1)]
    [InlineData("gray plain", 0)]
    [InlineData("gray plain gray", 1)]
    [InlineData("gray wait plain", 0)]
    [InlineData("gray wait gray wait gray", 1)]
    public void An_element_is_as_gray_as_it_was_told_last(string wishes, int held)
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
    public void A_colour_is_seen_through_that_of_the_panel_and_a_passing_one_is_forgotten()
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
    public void Text_is_taken_as_it_is()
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
    public void A_red_dot_shows_its_count_and_serves_the_next_element_with_its_picture()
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
        Assert.Equal(0u, Held());
        panel.ReUse(null, null);
        panel.SetPoint("a", [1, -3]);
        Assert.Equal(("img_red", 1u), (Seen(), Held()));

        string Seen() => string.Join(' ', panel.GetElement("a")!.Object.GetAll<Graphic>()[1..].Select(Name)).Trim();

        static string Name(Graphic shown) => shown switch
        {
            Text text => text.Content,
            Image { Enabled: true, Sprite: not null } => shown.Object.Name,
            _ => "",
        };

        static uint Held() => UITextureResFactory.Instance.GetTexRes("rtex_main")!.RefCount;
    }
}
