/*
 * Checks text elements with inline emoji, links, gradients, outlines and colours, down to vertex
 * positions. The constructor installs the sprites, the outline material and the two tables, then
 * opens a chat panel with a plain text that has a gradient and state presets, and a rich text that
 * supports emoji. Tests change a text through its view, step the stage so that layout and loading
 * can finish, and inspect the Text component or the graphics below it. Expected coordinates are
 * relative to the centre of the text.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Text elements of a panel. In the test font, letters are half as wide as high and lines are 22 pixels high.</summary>
public sealed class TextViewTests : IDisposable
{
    const string Outline = "ui/mat/mat_text_effect.bndl";

    /// <summary>
    /// Created without templates because the constructor installs its own text_1, which must be in
    /// place before LoadTemplates runs.
    /// </summary>
    readonly PanelStage stage = new(withTemplates: false);
    readonly UICompInstance panel;

    public TextViewTests()
    {
        stage.Content.Install("ui/style/text_1.bndl", ("text_1", "template", """{ "Text": {} }"""u8.ToArray()));
        stage.LoadTemplates();
        // The two sprites are the left and right halves of an 8 x 4 texture, so the second frame
        // begins at a horizontal texture coordinate of 0.5.
        var sprite = SpriteFormat.Write("ui/texture/tex_emoji", new Rect(0, 0, 4, 4), default, default);
        var atlas = ("tex_emoji", "texture", stage.Content.Texture(8, 4));
        var second = SpriteFormat.Write("ui/texture/tex_emoji", new Rect(4, 0, 4, 4), default, default);
        stage.Content.Install("ui/texture/tex_emoji.bndl", atlas, ("wave_1", "sprite", sprite), ("wave_2", "sprite", second));
        stage.Content.Install(Outline, ("mat_text_effect", "material", """{ "shader": "Outline" }"""u8.ToArray()));
        // The frame list of wave names a sprite that does not exist, which must be skipped so that
        // two frames remain. The other two expressions have no usable frame at all and must not
        // disturb the loading.
        ExpressionTable.BaseInfoLoaded("", ProtobufTool.PSerialize(new ExpressionPropECont_Assemble
        {
            expressionPropEContList =
            {
                new ExpressionPropECont { tag = "wave", name_arr = "[wave_1,missing,wave_2]", width = 2, height_scale = 200 },
                new ExpressionPropECont { tag = "missing", name_arr = "[missing]" },
                new ExpressionPropECont { tag = "empty", name_arr = "" },
            },
        }));
        // The second outline has a colour that cannot be parsed and is expected to fall back to
        // black.
        OutLineTable.OutLineEcontLoaded("", ProtobufTool.PSerialize(new OutlineECont_Assemble
        {
            outlineEContList =
            {
                new OutlineECont { id = 1, outlineColor = "#ff0000", outlineOffset = 2, outlineAlpha = 0.5f },
                new OutlineECont { id = 2, outlineColor = "reddish" },
            },
        }));
        // Comes after the expression table and the sprites, which it needs to find the frames of
        // each tag.
        InlineManager.Instance.Initialize();
        const string Gradient = """
            "textEffectCompData": { "isInited": true, "topLeftColor": "#ffffff", "topRightColor": "#ffffff",
              "bottomLeftColor": "#000000", "bottomRightColor": "#000000", "gradientType": 1 }
            """;
        // State 3 is defined twice so that a test can tell which preset wins, and state 4 switches
        // the outline off by using id 0.
        stage.Install(
            "chat",
            PanelStage.Element("text_1", "plain", $"""
                "textCompData": {Text(20)}, {Gradient},
                "presetDataList": [{Preset(3, "#00ff00", 1)}, {Preset(3, "#0000ff", 1)}, {Preset(4, "#ff0000", 0)}]
                """),
            PanelStage.Element("text_1", "rich", $"\"textCompData\": {Text(20, emoji: true)}"));
        panel = stage.Open("chat");
        // The built-in font has the fixed letter sizes on which all expected coordinates rest.
        foreach (var name in new[] { "plain", "rich" }) TextOf(name).Font = Font.BuiltIn;

        static string Text(int size, bool emoji = false) =>
            $$"""{ "isInited": true, "fontSize": {{size}}, "fontColor": "#ffffff", "lineSpacing": 1, "overflow": 2, """
            + $$""" "supportEmoji": {{(emoji ? "true" : "false")}} }""";

        static string Preset(int id, string color, int outline) =>
            $$"""{ "presetId": {{id}}, "textColor": "{{color}}", "outlineId": {{outline}} }""";
    }

    public void Dispose() => stage.Dispose();

    TextView View(string name) => (TextView)panel.GetElement(name)!;

    Text TextOf(string name) => panel.GetElement(name)!.Object.Get<Text>()!;

    /// <summary>The text rect is 100 x 50, centred on the screen.</summary>
    [Fact]
    public void Emoji_cover_their_reserved_space_and_animate_in_sync()
    {
        // At size 20 a letter is 10 wide. The two letters end at -30 and the emoji reserves 20, so
        // its centre is at -20; a width of 44 then reaches from -42 to 2. The line spans 3 to 25,
        // so its centre is 14 and the emoji reaches from -8 to 36.
        View("rich").SetText("ab[011#01#wave]c[011#01#none]");
        stage.Stage.Step(frames: 2);
        var drawn = TextOf("rich").Object.GetAll<SpriteGraphic>()[0];
        Assert.Equal("tex_emoji", drawn.MainTexture?.Name);
        // The emoji is square, twice the line height, and vertically centred on the line.
        Assert.Equal([new Vector3(-42, 36, 0), new Vector3(2, -8, 0)], [drawn.Mesh!.Vertices[0], drawn.Mesh.Vertices[2]]);
        Assert.Equal([0, 0], FrameUvs());
        stage.Stage.Step(seconds: 0.21);
        stage.Stage.Step();
        Assert.Equal([0.5f, 0.5f], FrameUvs());
        stage.Stage.Step(seconds: 0.5);
        Assert.Equal([0, 0], FrameUvs());

        View("rich").SetText("none");
        stage.Stage.Step();
        // The graphic is kept for later use but must be disabled and give up its mesh, or the old
        // emoji would stay on screen.
        Assert.Equal((false, null), (drawn.Enabled, drawn.Mesh));
        Assert.Empty(stage.Stage.Errors);

        // Vertices 0 and 4 open two different quads, so the pair shows whether both are on the
        // same frame.
        float[] FrameUvs() => [drawn.Mesh!.Uv[0].X, drawn.Mesh.Uv[4].X];
    }

    [Fact]
    public void Lines_break_between_emoji_and_never_within()
    {
        const string Wave = "[011#01#wave]";
        View("rich").SetText($"a{string.Concat(Enumerable.Repeat(Wave, 6))}");
        var text = TextOf("rich");
        // One letter and six emoji of two letters each make 13 letters, or 130 pixels, when
        // nothing wraps.
        Assert.Equal((130, 44, 2), (text.PreferredWidth, text.PreferredHeight, View("rich").GetTextLineCount()));
        stage.Stage.Step();
        // Ten letters fit into the width of 100. The fifth emoji would need letters 10 and 11, so
        // it moves as a whole and the second line starts at index 9.
        Assert.Equal(9, text.Lines[1].Start);
    }

    [Fact]
    public void Script_is_notified_which_link_was_tapped()
    {
        var printed = new List<string>();
        using var scripts = new ScriptRuntime(new ScriptOptions { Print = printed.Add, Report = printed.Add });
        ScriptBinding.AddTo(scripts);
        // The link name wraps from the first line to the second.
        View("rich").SetText("你好你[018#-2#一二三四#shop=4]");
        stage.Stage.Step();
        // A tap is sent as message 68 with a point, followed by 69 with a point and an order. The
        // two malformed messages at the end must be ignored; an error would be reported into
        // printed and fail the first check.
        scripts.Run("""
            local bus = NotificationManager.Instance
            bus:AddMessage(70, function(_, link) print(link._ID, link._Name, link._Arg) end)
            function tap(x, y, order, moved)
                bus:PostMessage(68, { { x = x, y = y } })
                bus:PostMessage(69, { { x = x + (moved or 0), y = y }, order or 0 })
            end
            bus:PostMessage(68, 'no table')
            bus:PostMessage(69, {})
            """, "chat");
        // Hits the plain characters before the link. The same x on the second line, used further
        // down, lies on the wrapped part of the link.
        Tap("345, 650");
        Assert.Empty(printed);
        Tap("375, 650");
        Tap("345, 630, 0, 1");
        Assert.Equal(["-2\t一二三四\tshop=4", "-2\t一二三四\tshop=4"], printed);
        // A differing order means that the tap belongs to something else, and a movement of 1.5 no
        // longer counts as a tap, while 1 still does.
        Tap("375, 650, 7");
        Tap("375, 650, 0, 1.5");
        View("rich").Hide();
        Tap("375, 650");
        View("rich").Show();
        Assert.Equal(2, printed.Count);
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        // A destroyed text must have unsubscribed from the messages.
        Tap("375, 650");
        Assert.Equal(2, printed.Count);

        void Tap(string arguments) => scripts.Run($"tap({arguments})", "tap");
    }

    [Fact]
    public void Wrapped_links_are_underlined_on_every_line()
    {
        View("rich").SetText("你好你<color=red>[013#-1#一二三四#1]</color>");
        stage.Stage.Step(frames: 2);
        var text = (InlineText)TextOf("rich");
        Assert.Equal(2, text.Lines.Length);
        // Five characters of width 20 fill a line, so two characters of the link remain on the
        // first line and two go to the second. The colour tags take no room, although they are
        // part of the string.
        Assert.Equal([new Rect(10, 3, 40, 22), new Rect(-50, -19, 40, 22)],
            text.splitList.OfType<LinkSplitString>().Single().boxes);
    }

    [Fact]
    public void Each_line_has_the_whole_gradient()
    {
        var effect = TextOf("plain").Object.Get<TextEffect>()!;
        var geometry = new Geometry();
        View("plain").SetText("ab\ncd");
        stage.Stage.Step();
        // Vertices in the order that the text generates them: two lines of two characters.
        foreach (var (x, top) in new[] { (0, 25), (10, 25), (0, 3), (10, 3) })
        {
            // The quads are built by hand, so the effect is tested without the text's own mesh
            // generation.
            geometry.AddQuad(new Rect(x, top - 22, 10, 22), default, Color.White);
        }
        effect.Paint(geometry);
        // A quad runs from top left clockwise to bottom left, which gives two white and then two
        // black corners.
        Assert.Equal([255, 255, 0, 0], Reds()[..4]);
        // Eight vertices make up one line; equal halves mean that the gradient starts anew on the
        // second line.
        Assert.Equal(Reds()[..8], Reds()[8..]);
        effect.gradientType = TextEffect.GradientType.all;
        // The corners are given as top left, top right, bottom left and bottom right. An empty or
        // unreadable colour keeps the old one, so the top left stays white and the bottom left
        // black.
        View("plain").SetGradient("", "#ff0000", "reddish", "blue");
        effect.Paint(geometry);
        // With one gradient over the whole text, each colour appears at an outer corner: vertices
        // 0 and 5 on the first line, 14 and 11 on the second.
        Assert.Equal([new Color32(255, 255, 255), new Color32(255, 0, 0), new Color32(0, 0, 255), new Color32(0, 0, 0)],
            [geometry.Vertices[0].Color, geometry.Vertices[5].Color, geometry.Vertices[14].Color, geometry.Vertices[11].Color]);

        int[] Reds() => [.. geometry.Vertices.ToArray().Select(static vertex => vertex.Color.R)];
    }

    [Fact]
    public void Texts_share_outline_materials()
    {
        View("plain").SetOutline(1);
        View("rich").SetOutline(1);
        // Id 9 is not in the table, so the text must keep outline 1.
        View("rich").SetOutline(9);
        stage.Stage.Step(frames: 2);
        var material = TextOf("plain").Material!;
        Assert.Same(material, TextOf("rich").Material);
        Assert.Equal((new Color(1, 0, 0), 2, 0.5f),
            (material.GetColor("_OutlineColor"), material.GetFloat("_OutlineOffset"), material.GetFloat("_OutlineAlpha")));
        View("rich").SetOutline(2);
        Assert.Equal(Color.Black, TextOf("rich").Material!.GetColor("_OutlineColor"));
        View("plain").SetOutline(0);
        Assert.Null(TextOf("plain").Material);
        // The two references belong to the two outline materials that were made, not to the texts,
        // so removing an outline from a text does not lower the count.
        Assert.Equal(2, MaterialLab.Instance.GetResLoader(Outline)!.RefCount);
        OutLineManager.Instance.Destory();
        Assert.Equal((0, false), (MaterialLab.Instance.GetResLoader(Outline)!.RefCount, material.Exists()));
    }

    /// <summary>The outline material finishes loading after all of these calls.</summary>
    [Fact]
    public void Last_outline_setting_wins()
    {
        View("plain").SetOutline(1);
        // State 4 carries outline 0 and comes after the request, so the material that arrives
        // later must not be applied.
        View("plain").SetChangeState(4);
        foreach (var outline in new uint[] { 1, 2, 1 }) View("rich").SetOutline(outline);
        stage.Stage.Step(frames: 2);
        Assert.Null(TextOf("plain").Material);
        Assert.Equal(new Color(1, 0, 0), TextOf("rich").Material!.GetColor("_OutlineColor"));
    }

    [Fact]
    public void Text_colour_follows_the_panel_colour_and_the_state_presets()
    {
        var (view, text) = (View("plain"), TextOf("plain"));
        var effect = text.Object.Get<TextEffect>()!;
        panel.PanelColor = new Color(1, 0.5f, 1, 0.5f);
        view.SetColorByString("#ffff00");
        view.SetColorByString("yellowish");
        // The text colour is multiplied by the panel colour, so the green of 1 becomes 0.5, and
        // the gradient corners take over the alpha. The unreadable colour changes nothing.
        Assert.Equal((new Color(1, 0.5f, 0, 0.5f), 0.5f), (text.Color, effect.bottomLeftColor.A));
        view.SetAlpha(0.25f);
        // An explicit alpha replaces the product with the panel's 0.5 instead of being multiplied
        // by it.
        Assert.Equal((0.25f, 0.25f), (view.GetColor(false).A, effect.topRightColor.A));
        // Passing true returns the text's own colour, without the influence of the panel.
        Assert.Equal(new Color(1, 1, 0), view.GetColor(true));
        panel.PanelColor = Color.White;
        view.SetChangeState(3);
        // Of the two presets for state 3 the later one applies. State 5 has no preset, so the next
        // call leaves the colour as it is.
        Assert.Equal(new Color(0, 0, 1), text.Color);
        view.SetChangeState(5);
        Assert.Equal(new Color(0, 0, 1), text.Color);
    }
}
