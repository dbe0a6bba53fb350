using System.Text;

namespace Vorn.Packing.Tests;

public sealed class PackRunTests : IDisposable
{
    readonly PackWorkspace workspace = new();

    public void Dispose() => workspace.Dispose();

    (int Packed, int Unchanged, int Removed) Pack()
    {
        var result = workspace.Pack();
        Assert.Empty(result.Problems);
        return (result.Packed, result.Unchanged, result.Removed);
    }

    [Fact]
    public void Only_changed_sources_are_repacked()
    {
        workspace.Write("ui/icons.atlas/a.svg", PackWorkspace.Svg(8, 8));
        workspace.Write("ui/icons.atlas/b.svg", PackWorkspace.Svg(8, 8));
        workspace.Write("tex/wall.svg", PackWorkspace.Svg(8, 8));
        workspace.Write("go/hut.template.json", "{}");
        workspace.Write("motto.txt", "一");
        Assert.Equal((4, 0, 0), Pack());
        Assert.Equal((0, 4, 0), Pack());

        workspace.Write("ui/icons.atlas/b.svg", PackWorkspace.Svg(9, 9));
        Assert.Equal((1, 3, 0), Pack());

        File.Delete(Path.Combine(workspace.Output, "motto.txt"));
        Assert.Equal((1, 3, 0), Pack());

        // The hut is repacked too, because it might have referenced the wall.
        workspace.Delete("tex/wall.svg");
        Assert.Equal((1, 2, 1), Pack());
        Assert.Equal(["go/hut.bndl", "motto.txt", "ui/icons.bndl"], workspace.Files().Keys.Order());

        Directory.Delete(workspace.Output, recursive: true);
        workspace.Delete("go/hut.template.json");
        Assert.Equal((2, 0, 1), Pack());
    }

    [Fact]
    public void Sub_folders_of_tables_and_panels_are_not_packed()
    {
        workspace.Write("exlfile/actors/modelinfoecont.table.json", """[["id"], [7]]""");
        workspace.Write("exlfile/monsterecontcs.table.json", """[["id", "model -> modelinfoecont"], [1, 7]]""");
        workspace.Write("ui/groupconfig/hud/bar.panel.json", "{}");
        Pack();
        Assert.Equal(
            ["exlfile/modelinfoecont.bytes", "exlfile/monsterecontcs.bytes", "ui/groupconfig/bar.bndl"],
            workspace.Files().Keys.Order());

        workspace.Write("ui/groupconfig/main/bar.panel.json", "{}");
        Assert.Equal(
            "ui/groupconfig/main/bar.panel.json: 'ui/groupconfig/hud/bar.panel.json' becomes 'ui/groupconfig/bar.bndl' too.",
            Assert.Single(workspace.Pack().Problems).ToString());
    }

    [Fact]
    public void Failed_run_reports_all_problems_and_writes_nothing()
    {
        workspace.Write("a.txt", "old");
        Pack();
        var before = workspace.Files();

        workspace.Write("a.txt", "new");
        workspace.Write("b/lamp.template.json", """
            {
              // 灯
              "tag": "a//b,]", "heigth": 3,
              "Camera": { "near": "far",
                          "farr": 1 },
              "children": [{ "rect": { "size": [1] } }],
            }
            """);
        workspace.Write("c/fog.SceneInfo.json", "{\n  \"fogDamping\": 1,\n  \"colour\": 2 }");
        workspace.Write("c/moon.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>\n  <text>月</text></svg>");
        workspace.Write("d/walk.controller.json", """{ "states": [{ "name": "a", "clip": "no/clip" }] }""");
        workspace.Write("e/song.FLAC", "");
        workspace.Write("e/what.ever", "");
        workspace.Write("f/x.png", "no image");
        workspace.Write("g/twice.svg", PackWorkspace.Svg(8, 8));
        workspace.Write("g/twice.txt.json", "{ \"a\": 1, }");
        workspace.Write("h/open.template.json", "{\n  \"tag\": \"a\"\n  \"name\": \"b\" }");
        workspace.Write("i/icons.atlas/a.svg", PackWorkspace.Svg(8, 8));
        workspace.Write("i/icons.atlas/sprites.json", "{\n  \"b\": { \"borders\": 3 },\n  \"a\": { \"border\": 3 } }");

        var problems = workspace.Pack().Problems.Select(problem => problem.ToString()).ToList();
        Assert.Equal(before, workspace.Files());
        string[] expected =
        [
            "b/lamp.template.json:3:30: There is no component 'heigth'.",
            "b/lamp.template.json:4:23: ",
            "b/lamp.template.json:5:23: Camera has no 'farr'.",
            "b/lamp.template.json:6:36: ",
            "c/fog.SceneInfo.json:3:",
            "c/moon.svg:2:4: <text>",
            "d/walk.controller.json:1:14: There is no 'no/clip'.",
            "e/song.FLAC: The kind 'FLAC' is not supported. Convert the sound to Ogg Vorbis (.ogg) or WAV.",
            "e/what.ever: There is no kind of source 'ever'.",
            "f/x.png: ",
            "g/twice.txt.json: 'g/twice.svg' becomes 'g/twice.bndl' too.",
            "h/open.template.json:3:3: ",
            "i/icons.atlas/sprites.json:2:8: There is no image 'b'.",
            "i/icons.atlas/sprites.json:3:8: A sprite has no 'border'.",
        ];
        Assert.True(expected.Length == problems.Count, string.Join('\n', problems));
        Assert.All(expected.Zip(problems), pair => Assert.StartsWith(pair.First, pair.Second));
    }

    [Fact]
    public void Text_files_may_have_a_byte_order_mark_but_must_be_utf8()
    {
        workspace.Write("shader/character.shader", "like Diffuse\ninclude fog");
        workspace.Write("arms.props", "prop stick\n  tube\n    0 0 0 .1 ink | 0 0 1 .1");
        var texts = new Dictionary<string, string>
        {
            ["a.texts"] = "tea \"茶\" \"Tea\"",
            ["axis.gltf"] = """{ "asset": { "version": "2.0" }, "scenes": [{ "nodes": [0] }], "nodes": [{}] }""",
            ["fog.glsl"] = "float fog() { return 1; }",
            ["go/hut.template.json"] = "{}",
            ["icons.atlas/marks.sheet.svg"] = PackWorkspace.Svg(4, 4).Replace("<rect", "<g id='dot'/><rect"),
            ["lua/start.lua"] = "return 1",
            ["main.font"] = "DejaVuSans.ttf",
            ["motto.txt"] = "茶",
            ["palette.gpl"] = "0 0 0 Ink",
            ["wall.svg"] = PackWorkspace.Svg(4, 4),
        };
        foreach (var (file, text) in texts) workspace.Write(file, text);
        Pack();
        var expected = workspace.Files();
        foreach (var (file, text) in texts)
        {
            workspace.Write(file, '\uFEFF' + text);
            Pack();
            Assert.Equal(expected, workspace.Files());
            workspace.Write(file, Encoding.Unicode.GetBytes('\uFEFF' + text));
            var problem = Assert.Single(workspace.Pack().Problems);
            Assert.StartsWith($"{file}: This is not UTF-8 text.", $"{problem}");
            workspace.Write(file, text);
        }
    }

    [Fact]
    public void First_installed_font_of_a_list_is_packed()
    {
        workspace.Write("fnt/main.font", "DejaVuSans.ttf");
        Assert.Equal((1, 0, 0), Pack());
        workspace.Write("fnt/main.font", "Missing.ttf\nDejaVuSans.ttf\nDejaVuSerif-Bold.ttf\n");
        Assert.Equal((0, 1, 0), Pack());
        workspace.Write("fnt/main.font", "DejaVuSerif-Bold.ttf\nDejaVuSans.ttf\n");
        Assert.Equal((1, 0, 0), Pack());

        workspace.Write("fnt/main.font", "Missing.ttf\nLost.ttf");
        Assert.Equal("This machine has no font 'Missing.ttf' or 'Lost.ttf'.", Assert.Single(workspace.Pack().Problems).Text);
    }

    [Theory]
    [InlineData(""" "shader": "s/none" """, "There is no 's/none'.")]
    [InlineData(""" "shader": "t/wall" """, "'t/wall' is a texture, not a Shader.")]
    [InlineData(""" "shader": "s/plain", "_MainTex": "t/wall#door" """, "'t/wall' has no 'door'.")]
    [InlineData(""" "shader": "s/plain", "_MainTex": "s/plain" """, "'s/plain' is a shader, not a Texture.")]
    [InlineData(""" "shader": "s/plain", "_Depth": 1 """, "The shader 'plain' has no property '_Depth'.")]
    public void Invalid_references_are_reported(string members, string expected)
    {
        workspace.Write("t/wall.svg", PackWorkspace.Svg(4, 4));
        workspace.Write("s/plain.shader", """
            properties
              _MainTex  texture  white

            pass

            fragment
              void main() { result = texture(_MainTex, uv); }
            """);
        workspace.Write("m/wall.material.json", """{ "shader": "s/plain", "_MainTex": "t/wall" }""");
        Pack();
        workspace.Write("m/wall.material.json", $"{{\n{members}}}");
        var problem = Assert.Single(workspace.Pack().Problems);
        Assert.Equal(("m/wall.material.json", 2, expected), (problem.Path, problem.Line, problem.Text));
    }
}
