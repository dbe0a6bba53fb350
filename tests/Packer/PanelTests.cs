using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Packing.Tests;

public sealed class PanelTests : IDisposable
{
    readonly PackWorkspace workspace = new();

    public PanelTests()
    {
        foreach (var type in new[] { "button_1", "image_1", "text_1" }) workspace.Write($"ui/style/{type}.template.json", "{}");
        foreach (var sprite in new[] { "disc", "ring" })
        {
            workspace.Write($"ui/texture/tex_bag.atlas/{sprite}.svg", PackWorkspace.Svg(4, 4));
        }
    }

    public void Dispose() => workspace.Dispose();

    UIGroupVO Pack(string elements)
    {
        workspace.Write("bag.panel.json", $"{{ {elements} }}");
        Assert.Equal([], workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);
        return (UIGroupVO)loader.Open("bag.bndl").LoadAll()[0];
    }

    [Fact]
    public void Shorthand_expands_to_the_full_description()
    {
        var panel = Pack("""
            "slot": { "type": "button_1", "from": "top", "at": [4, -8], "size": [20, 10],
                      "rows": 2, "columns": 2, "gap": 10, "image": "tex_bag/disc", "chosen": "tex_bag/ring" },
            "count": { "type": "text_1", "in": "slot", "from": "all", "align": "top right" },
            "sheet": { "type": "image_1", "color": "#ff0000" },
            """);
        Assert.Equal(
            [
                "slot_1:", "slot_2:", "slot_3:", "slot_4:", "count_1:slot_1", "count_2:slot_2", "count_3:slot_3",
                "count_4:slot_4", "sheet:",
            ],
            panel.elemDataList.Select(static element => $"{element.customId}:{element.parentId}"));
        var (last, count) = (panel.elemDataList[3], panel.elemDataList[4]);
        Assert.Equal(
            (3, new Vector3(19, -28, 0), new Vector2(0.5f, 1)),
            (last.elemOrder, last.rtCompData!.position, last.rtCompData.anchorMin));
        Assert.Equal(new Color(1, 0, 0), panel.elemDataList[^1].imageCompData!.color);
        Assert.Equal(["tex_bag/disc", "tex_bag/ring"], last.presetDataList.Select(static look => look.spriteName));
        Assert.Equal((0, Vector2.One, 2), (count.elemOrder, count.rtCompData!.anchorMax, count.textCompData!.alignment));
    }

    /// <summary>The copies are 20 x 10, with a gap of 2, and their position is (0, 0).</summary>
    [Theory]
    [InlineData(""" "rows": ["hat", "bow"], "from": "top" """, "row_hat 0 0, row_bow 0 -12")]
    [InlineData(""" "rows": ["hat", "bow"], "from": "middle" """, "row_hat 0 6, row_bow 0 -6")]
    [InlineData(""" "rows": ["hat", "bow"], "from": "bottom" """, "row_hat 0 12, row_bow 0 0")]
    [InlineData(""" "columns": ["hat", "bow"], "from": "left" """, "row_hat 0 0, row_bow 22 0")]
    [InlineData(""" "columns": ["hat", "bow"], "from": "right" """, "row_hat -22 0, row_bow 0 0")]
    [InlineData(""" "columns": 2, "scale": 2 """, "row_1 -21 0, row_2 21 0")]
    [InlineData(""" "positions": { "hat": [3, 4], "bow": [5, 6] } """, "row_hat 3 4, row_bow 5 6")]
    public void Copies_are_named_and_aligned_together(string members, string expected)
    {
        var panel = Pack($$""" "row": { "type": "image_1", "size": [20, 10], "gap": 2, {{members}} } """);
        Assert.Equal(expected, string.Join(", ", panel.elemDataList.Select(static element =>
            $"{element.elemId} {element.rtCompData!.position.X} {element.rtCompData.position.Y}")));
    }

    [Fact]
    public void Growing_element_adds_the_height_of_all_rows_in_it()
    {
        var panel = Pack("""
            "board": { "type": "image_1", "size": [300, 50], "grows": true },
            "range": { "type": "row", "in": "board", "size": [200, 30], "gap": 4, "rows": ["music", "sound"] },
            "toggle": { "type": "row", "in": "board", "size": [200, 20], "rows": 3 },
            "tab": { "type": "row", "in": "board", "size": [20, 20], "columns": 3 },
            """);
        Assert.Equal(new Vector2(300, 50 + 64 + 60), panel.elemDataList[0].rtCompData!.deltaSize);
    }

    [Fact]
    public void Error_identifies_the_element()
    {
        workspace.Write("bag.panel.json", """
            {
              "a": { "type": "text_1", "in": "b" },
              "b": { "type": "text_1", "frm": "top" },
              "c": { "type": "text_1", "from": "here" },
              "d": { "type": "text_1", "rows": ["x"], "columns": 2 },
              "e": { "type": "text_1", "rows": 2 },
              "e_2": { "type": "text_1" },
            }
            """);
        (int Line, string Text)[] expected =
        [
            (2, "There is no 'b' above it."), (3, "frm"), (4, "There is no anchor 'here'."), (5, "A grid can't have names."),
            (7, "There are two elements 'e_2'."),
        ];
        var problems = workspace.Pack().Problems;
        Assert.Equal(expected.Select(static problem => problem.Line), problems.Select(static problem => problem.Line));
        Assert.All(expected.Zip(problems), static pair => Assert.Contains(pair.First.Text, pair.Second.Text));
    }

    [Theory]
    [InlineData(""" "type": "buton_1" """, "There is no 'ui/style/buton_1'.")]
    [InlineData(""" "type": "image_1", "image": "tex_bga/disc" """, "There is no 'ui/texture/tex_bga'.")]
    [InlineData(""" "type": "image_1", "image": "tex_bag/disk" """, "'ui/texture/tex_bag' has no 'disk'.")]
    [InlineData(""" "type": "image_1", "image": "tex_bag" """, "'ui/texture/tex_bag' is a texture, not a Sprite.")]
    [InlineData(""" "type": "button_1", "chosen": "tex_bag/rnig" """, "'ui/texture/tex_bag' has no 'rnig'.")]
    [InlineData(""" "type": "image_1", "states": ["tex_bag/disc", "tex_bag/rnig"] """, "'ui/texture/tex_bag' has no 'rnig'.")]
    [InlineData(""" "type": "image_1", "material": "mat_blod" """, "There is no 'ui/mat/mat_blod'.")]
    [InlineData(""" "type": "text_1", "typeface": "fnt_brsh" """, "There is no 'ui/fnt/fnt_brsh'.")]
    [InlineData(""" "type": "image_1" """, null)]
    [InlineData(""" "type": "row" """, null)]
    [InlineData(""" "type": "progressbar" """, null)]
    public void Misspelt_asset_is_refused(string members, string? expected)
    {
        workspace.Write("bag.panel.json", $$"""
            { "a": {
            {{members}} } }
            """);
        var problems = workspace.Pack().Problems.Select(static problem => $"{problem.Line} {problem.Text}");
        Assert.Equal(expected == null ? [] : [$"2 {expected}"], problems);
    }

    [Fact]
    public void Removing_a_sprite_fails_the_unchanged_panel_that_uses_it()
    {
        Pack(""" "a": { "type": "image_1", "image": "tex_bag/ring" } """);
        workspace.Delete("ui/texture/tex_bag.atlas/ring.svg");
        Assert.Equal("bag.panel.json", Assert.Single(workspace.Pack().Problems).Path);
    }

    [Theory]
    [InlineData("ui/mat/bar", "shader/listed", null)]
    [InlineData("ui/mat/bar", "Diffuse", null)]
    [InlineData("scene/mat/bar", "shader/other", null)]
    [InlineData("ui/mat/bar", "shader/other", "ui/mat/bar.material.json:2:13: Add \"shader/other.bndl\" to 'depShaderPaths'")]
    public void Shader_of_a_ui_material_must_be_listed_in_the_style(string material, string shader, string? expected)
    {
        workspace.Write("shader/listed.shader", "like Diffuse");
        workspace.Write("shader/other.shader", "like Diffuse");
        WriteStyle("button_1", "image_1", "text_1");
        workspace.Write($"{material}.material.json", $"{{\n  \"shader\": \"{shader}\" }}");
        var problems = workspace.Pack().Problems;
        if (expected == null) Assert.Empty(problems);
        else Assert.StartsWith(expected, Assert.Single(problems).ToString());
    }

    [Fact]
    public void Element_template_must_be_listed_in_the_style()
    {
        WriteStyle("button_1", "image_1");
        var problem = Assert.Single(workspace.Pack().Problems);
        Assert.StartsWith("ui/style/text_1.template.json: Add \"text_1\" to 'styleContentList'", problem.ToString());
    }

    void WriteStyle(params string[] templates) => workspace.Write("ui/styleconfig/style.StyleContent.json", $$"""
        { "styleContentList": ["{{string.Join("\", \"", templates)}}"], "depShaderPaths": ["shader/listed.bndl"] }
        """);
}
