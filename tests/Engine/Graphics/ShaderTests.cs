/*
 * Follows shader source text from parser to draw call. Shader.Parse turns text into a named set of
 * properties, keywords and passes, or into a shader whose Problem tells the line and reason of the
 * first mistake. Tests of parsing and materials work on that object alone, while those of the
 * library, the fallback and the clock build a RenderStage, add something visible and read the
 * recorded draws. Rich is the source shared by the parsing, loading and material tests, so an edit
 * to it has to keep their expected names, values and line numbers.
 */
using System.Numerics;
using System.Text;

namespace Vorn.Engine.Tests;

public sealed class ShaderTests
{
    const string Rich = """
        // Comments may stand anywhere.
        name Sky/Rich                 // rather than that of its file

        properties
          _MainTex  texture  black
          _Color    color    1 0.5 0  // orange
          _Speed    float

        globals
          _FogColor  value

        keywords GLOW DUST

        fragment
          void main() { }

        detail 300
        pass
          queue  transparent
          blend  add
          cull   off
          test   greater
          write  off
          bias   -1 -2.5

        detail 100
        pass
        pass
        vertex
          void main()
          {
              standardVertex();
          }
        """;

    [Fact]
    public void Source_defines_properties_and_passes_per_level_of_detail()
    {
        var shader = Shader.Parse(Rich, "rich");
        Assert.Null(shader.Problem);
        Assert.Equal("Sky/Rich", shader.Name);
        // The texture default "black" is kept as a colour with an alpha of 1.
        Assert.Equal(new ShaderProperty(ShaderPropertyKind.Texture, new Vector4(0, 0, 0, 1)), shader.Properties["_MainTex"]);
        // The source gives three numbers for the colour, and the missing fourth becomes 0 rather
        // than 1.
        Assert.Equal(new Vector4(1, 0.5f, 0, 0), shader.Properties["_Color"].Value);
        Assert.Equal(["GLOW", "DUST"], shader.Keywords);

        // A detail level is the least value at which its passes are used: 500 and 300 choose
        // "detail 300", and 299 drops to "detail 100".
        var rich = Assert.Single(shader.PassesFor(500));
        Assert.Equal(DrawQueue.Transparent, rich.Queue);
        Assert.Equal(
            new PassState
            {
                Blend = Blend.Add,
                Cull = Cull.Off,
                DepthTest = Comparison.Greater,
                DepthWrite = false,
                DepthBias = (-1, -2.5f),
            },
            rich.State);
        Assert.Same(rich, Assert.Single(shader.PassesFor(300)));
        // 0 lies below the lowest level, 100, and still gets that level's passes, so there is
        // something to draw at any of the tested values.
        foreach (var cheap in new[] { shader.PassesFor(299), shader.PassesFor(0) })
        {
            Assert.Equal(2, cheap.Length);
            Assert.Null(cheap[0].Vertex.Text);
            // The line is that of the first program line, 30, not of the "vertex" heading on 29.
            Assert.Equal(30, cheap[1].Vertex.Line);
            Assert.Contains("main", cheap[0].Fragment.Text);
        }
    }

    /// <summary>
    /// With "like", a shader starts from the properties, state and queue of the named one. Its own
    /// properties are appended after the inherited ones, and its fragment program takes the place
    /// of the former one.
    /// </summary>
    [Fact]
    public void Shader_can_inherit_from_a_built_in_one_and_replace_its_program()
    {
        var plain = ShaderLibrary.ReadBuiltIn(ShaderLibrary.Interface)!;
        var shader = Shader.Parse("like Interface\nproperties\n  _Speed float 2\nfragment\n  void main() { }\n", "own");
        Assert.Null(shader.Problem);
        Assert.Equal(plain.Properties.Keys.Append("_Speed"), shader.Properties.Keys);
        var (pass, former) = (Assert.Single(shader.PassesFor(500)), Assert.Single(plain.PassesFor(500)));
        // The program text keeps its indentation; only the end is trimmed, because the line break
        // after the last line is part of the text.
        Assert.Equal((former.State, former.Queue, "  void main() { }"), (pass.State, pass.Queue, pass.Fragment.Text!.TrimEnd()));
    }

    [Theory]
    [InlineData("pass\nfragmant\n", 2, "fragmant")]
    [InlineData("properties\n  _A colour\n", 2, "colour")]
    [InlineData("properties\n  _A float\n  _A float\n", 3, "_A")]
    [InlineData("properties\n  _A float 1,5\n", 2, "1,5")]
    [InlineData("properties\n  _A\n", 2, "lacks")]
    [InlineData("pass\n  blend 1\n", 2, "1")]
    [InlineData("pass\n  test near\n", 2, "near")]
    [InlineData("pass\n  glow on\n", 2, "glow")]
    [InlineData("pass\n\n", 3, "fragment")]
    [InlineData("  cull off\n", 1, "section")]
    [InlineData("like Interfacf\n", 1, "Interfacf")]
    [InlineData("like Interface\nproperties\n  _MainTex texture\n", 3, "_MainTex")]
    [InlineData("like Interface\ninclude shader/ink", 2, "shader/ink")]
    [InlineData("", 1, "no pass")]
    public void Invalid_source_reports_the_line_and_draws_with_a_fallback(string text, int line, string reason)
    {
        using var fixture = new RenderStage();
        var shader = Shader.Parse(text, "ui/bad");
        Assert.StartsWith($"Shader 'ui/bad', line {line}: ", shader.Problem);
        Assert.Contains(reason, shader.Problem);
        fixture.Add("bad", 5).SharedMaterial = new Material(shader);
        // A broken shader still yields a draw call, with the magenta fragment program in place of
        // its own.
        Assert.Equal(ShaderPass.Magenta, Assert.Single(fixture.Draw()).Shader.PassesFor(500)[0].Fragment);
        // The second frame shows that the problem is logged once and not again for each frame.
        fixture.Draw();
        Assert.Single(fixture.Stage.Lines, entry => entry.Text == shader.Problem);
    }

    [Fact]
    public void Built_in_shaders_are_valid_and_content_can_add_more()
    {
        using var fixture = new RenderStage();
        var shaders = fixture.Pipeline.Shaders;
        string[] builtIn = [ShaderLibrary.Interface, ShaderLibrary.Diffuse, ShaderLibrary.Transparent, ShaderLibrary.Copy];
        foreach (var name in builtIn)
        {
            Assert.True(shaders.Find(name) is { Supported: true }, name);
        }
        // Content shaders can be found once they have been loaded.
        Assert.Null(shaders.Find("Sky/Rich"));
        // The bundle calls the asset "rich", yet the library finds it as "Sky/Rich", the name
        // given inside the source. Loading is what registers it, which is why the search above
        // returns null.
        var bundle = new BundleWriter("shader/rich");
        bundle.Add("rich", "shader", Encoding.UTF8.GetBytes(Rich));
        var brought = fixture.Stage.App.Bundles.Open(bundle.ToArray(), "rich")!.Load("rich");
        Assert.Same(brought, shaders.Find("Sky/Rich"));
    }

    [Fact]
    public void Material_stores_its_shader_properties_and_ignores_unknown_ones()
    {
        var shader = Shader.Parse(Rich, "rich");
        var material = new Material(shader);
        Assert.Equal(new Color(1, 0.5f, 0, 0), material.GetColor("_Color"));
        // A texture property's vector holds its scale in X and Y and its offset in Z and W, so an
        // untouched one is (1, 1, 0, 0).
        Assert.Equal(new Vector4(1, 1, 0, 0), material.GetVector("_MainTex"));

        var texture = new Texture2D(1, 1);
        material.SetFloat("_Speed", 2);
        material.MainTexture = texture;
        material.SetTextureScaleOffset("_MainTex", new Vector2(3, 4), new Vector2(5, 6));
        material.SetKeyword("DUST", true);
        // None of these three calls may throw or leave a trace: the first and last name nothing in
        // the shader, and the second puts a texture into a float property, whose value 2 must
        // survive.
        material.SetFloat("_Unknown", 1);
        material.SetTexture("_Speed", texture);
        material.SetKeyword("UNKNOWN", true);
        Assert.False(material.Has("_Unknown"));
        Assert.Equal(0, material.GetFloat("_Unknown"));

        // The original is changed after copying to prove that the copy holds values of its own,
        // though both refer to the same texture object.
        var copy = new Material(material);
        material.SetFloat("_Speed", 9);
        material.SetKeyword("DUST", false);
        Assert.Equal("Sky/Rich", copy.Name);
        Assert.Equal(2, copy.GetFloat("_Speed"));
        Assert.Same(texture, copy.MainTexture);
        Assert.Equal(new Vector4(3, 4, 5, 6), copy.GetVector("_MainTex"));
        Assert.True(copy.GetKeyword("DUST") && !copy.GetKeyword("GLOW") && !material.GetKeyword("DUST"));
    }

    /// <summary>
    /// A float near 360000 moves in steps of 1/32, which is coarser than a frame of 1/60. A clock
    /// kept at that size in single precision would stand still or jump, and so miss the tolerance
    /// of 0.001.
    /// </summary>
    [Fact]
    public void Time_in_shaders_advances_evenly_after_days()
    {
        using var fixture = new RenderStage();
        fixture.Add("water", 5);
        fixture.Stage.Step(100 * 3600);
        var before = Assert.Single(fixture.Draw()).Time;
        Assert.Equal(1 / 60f, Assert.Single(fixture.Draw()).Time - before, 0.001f);
    }
}
