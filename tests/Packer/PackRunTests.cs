namespace Vorn.Packing.Tests;

public sealed class PackRunTests : IDisposable
{
    readonly Workshop shop = new();

    public void Dispose() => shop.Dispose();

    (int Packed, int Unchanged, int Removed) Pack()
    {
        var result = shop.Pack();
        Assert.Empty(result.Problems);
        return (result.Packed, result.Unchanged, result.Removed);
    }

    [Fact]
    public void Only_what_changed_is_packed_again()
    {
        shop.Write("ui/icons.atlas/a.svg", Workshop.Drawing(8, 8));
        shop.Write("ui/icons.atlas/b.svg", Workshop.Drawing(8, 8));
        shop.Write("tex/wall.svg", Workshop.Drawing(8, 8));
        shop.Write("go/hut.template.json", "{}");
        shop.Write("motto.txt", "一");
        Assert.Equal((4, 0, 0), Pack());
        Assert.Equal((0, 4, 0), Pack());

        shop.Write("ui/icons.atlas/b.svg", Workshop.Drawing(9, 9));
        Assert.Equal((1, 3, 0), Pack());

        File.Delete(Path.Combine(shop.Output, "motto.txt"));
        Assert.Equal((1, 3, 0), Pack());

        // The hut might have referred to the wall.
        shop.Delete("tex/wall.svg");
        Assert.Equal((1, 2, 1), Pack());
        Assert.Equal(["go/hut.bndl", "motto.txt", "ui/icons.bndl"], shop.Files().Keys.Order());
    }

    [Fact]
    public void A_run_with_problems_tells_them_all_and_changes_nothing()
    {
        shop.Write("a.txt", "old");
        Pack();
        var before = shop.Files();

        shop.Write("a.txt", "new");
        shop.Write("b/lamp.template.json", """
            {
              // 灯
              "tag": "a//b,]", "heigth": 3,
              "Camera": { "near": "far",
                          "farr": 1 },
              "children": [{ "rect": { "size": [1] } }],
            }
            """);
        shop.Write("c/fog.SceneInfo.json", "{\n  \"fogDamping\": 1,\n  \"colour\": 2 }");
        shop.Write("c/moon.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>\n  <text>月</text></svg>");
        shop.Write("d/stone.obj", "v 0 0 0\nf 1 2 3");
        shop.Write("e/what.ever", "");
        shop.Write("f/x.png", "no picture");
        shop.Write("g/twice.svg", Workshop.Drawing(8, 8));
        shop.Write("g/twice.txt.json", "{ \"a\": 1, }");
        shop.Write("h/open.template.json", "{\n  \"tag\": \"a\"\n  \"name\": \"b\" }");
        shop.Write("i/icons.atlas/a.svg", Workshop.Drawing(8, 8));
        shop.Write("i/icons.atlas/sprites.json", "{\n  \"b\": { \"borders\": 3 },\n  \"a\": { \"border\": 3 } }");

        var problems = shop.Pack().Problems.Select(problem => problem.ToString()).ToList();
        Assert.Equal(before, shop.Files());
        string[] expected =
        [
            "b/lamp.template.json:3:30: There is no component 'heigth'.",
            "b/lamp.template.json:4:23: ",
            "b/lamp.template.json:5:23: Camera has no 'farr'.",
            "b/lamp.template.json:6:36: ",
            "c/fog.SceneInfo.json:3:",
            "c/moon.svg:2:4: <text>",
            "d/stone.obj:2:1: 'f 1 2 3'",
            "e/what.ever: There is no kind of source 'ever'.",
            "f/x.png: ",
            "g/twice.txt.json: 'g/twice.svg' becomes 'g/twice.bndl' too.",
            "h/open.template.json:3:3: ",
            "i/icons.atlas/sprites.json:2:8: There is no picture 'b'.",
            "i/icons.atlas/sprites.json:3:8: A sprite has no 'border'.",
        ];
        Assert.True(expected.Length == problems.Count, string.Join('\n', problems));
        Assert.All(expected.Zip(problems), pair => Assert.StartsWith(pair.First, pair.Second));
    }

    [Theory]
    [InlineData(""" "shader": "s/none" """, "There is no 's/none'.")]
    [InlineData(""" "shader": "t/wall" """, "'t/wall' is a texture, not a Shader.")]
    [InlineData(""" "shader": "s/plain", "_MainTex": "t/wall#door" """, "'t/wall' has no 'door'.")]
    [InlineData(""" "shader": "s/plain", "_MainTex": "s/plain" """, "'s/plain' is a shader, not a Texture.")]
    [InlineData(""" "shader": "s/plain", "_Depth": 1 """, "The shader 'plain' has no property '_Depth'.")]
    public void What_a_source_names_must_be_there(string members, string told)
    {
        shop.Write("t/wall.svg", Workshop.Drawing(4, 4));
        shop.Write("s/plain.shader", """
            properties
              _MainTex  texture  white

            pass

            fragment
              void main() { result = texture(_MainTex, uv); }
            """);
        shop.Write("m/wall.material.json", """{ "shader": "s/plain", "_MainTex": "t/wall" }""");
        Pack();
        shop.Write("m/wall.material.json", $"{{\n{members}}}");
        var problem = Assert.Single(shop.Pack().Problems);
        Assert.Equal(("m/wall.material.json", 2, told), (problem.Path, problem.Line, problem.Text));
    }
}
