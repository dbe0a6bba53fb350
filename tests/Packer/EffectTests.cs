/*
 * Tests how effect sources are packed into templates, materials and a record of the bundles they
 * need. The constructor fills a workspace with two shaders, a sprite image and a common source
 * that defines a sheet, a style and a group. Each test adds its own .effects file, which can use
 * those definitions across files, then packs and checks either the loaded result or the reported
 * problem.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class EffectTests : IDisposable
{
    const string Shader = """
        like Transparent
        properties
          _Bristles float 1
        keywords DRIES INTERFACE
        """;

    /// <summary>
    /// The sheet has 2 by 2 cells, and dot starts at cell 1 with 2 cells. The style's life and
    /// delay reach the sprites through "like slow".
    /// </summary>
    const string Common = """
        sheet fx/tex/sprites 2 2
          dot 1 2
        style slow
          life 3 | delay .5
        group pair
          sprites dot
            like slow | at 1 0 0 | shift #ff0000 #0000ff | fade .5 1 1 0
          arc 2 0 90 rise 1
        """;

    readonly PackWorkspace workspace = new();

    public EffectTests()
    {
        workspace.Write("shader/fx_sprite.shader", Shader);
        workspace.Write("shader/fx_stroke.shader", Shader);
        workspace.Write("fx/tex/sprites.svg", PackWorkspace.Svg(4, 4));
        workspace.Write("fx/common.effects", Common);
    }

    public void Dispose() => workspace.Dispose();

    [Fact]
    public void An_effect_becomes_a_template_that_loads_from_the_bundles_its_record_lists()
    {
        // Uses the group with a further delay and offset, so the test can see both added to the
        // group's own values.
        workspace.Write("fx/a.effects", "effect fx_a interface loop 2\n  use pair\n    delay .25 | at 0 1 0");
        Assert.Empty(workspace.Pack().Problems);

        using var loader = new BundleLoader(workspace.Output);
        var info = ((FxAndDepSO)loader.Open("fx/info/fx_a_fxinfo.bndl").LoadAll().Single()).prefabAndDependRes;
        Assert.Equal(["fx/mat/fx_a_sprites.bndl", "fx/mat/fx_a_stroke6.bndl"], info.materialPath!);
        // Opens just the bundles the record lists before the prefab, so the checks below rely on
        // that list being complete.
        foreach (var path in info.shaderPath!.Concat(info.texturePath!).Concat(info.materialPath!)) loader.Open(path);
        var effect = ((SceneObject)loader.Open(info.prefabPath).LoadAll().Single()).Copy();

        var sprites = effect.GetAll<BillboardRenderer>().Single();
        var settings = sprites.Object.Get<ParticleEmitter>()!.Settings;
        // The sprites' offset (1, 0, 0) and the offset of use (0, 1, 0) add up to (1, 1, 0).
        Assert.Equal((Layers.UI, new Vector3(1, 1, 0)), (sprites.Object.Layer, sprites.Transform.Position));
        Assert.Equal((1, 2), (sprites.Sheet.First, sprites.Sheet.Count));
        // The delay is 0.5 from the style plus 0.25 from use. The life comes from the style, the
        // loop of 2 from the effect.
        Assert.Equal((0.75f, 3f, true, 2f), (settings.Delay, settings.Life.Max, settings.Loop, settings.Duration));
        // Halfway through life the color is midway between red and blue, and the fade has just
        // reached 1.
        Assert.Equal(new Vector4(0.5f, 0, 0.5f, 1), settings.ColorOverLife.Evaluate(0.5f));
        Assert.NotNull(sprites.SharedMaterial!.MainTexture);
        // The arc has radius 2 and ends at 90 degrees, which lies on the x axis.
        Assert.Equal(new Vector3(2, 1, 0), effect.GetAll<RibbonRenderer>().Single().Ribbon.Path[^1]);
        Assert.Empty(loader.Lines);
    }

    [Theory]
    [InlineData("effect x\n  sprites star", "2:11: There is no sprite 'star'.")]
    [InlineData("effect x\n  sprites dot\n    width 2", "3:5: Unknown statement 'width'.")]
    [InlineData("effect x\n  sprites dot\n    like fast", "3:10: There is no style 'fast'.")]
    [InlineData("effect x\n  sprites dot\n    grow .5 1 .2 0", "3:15: Times must rise from 0 to 1.")]
    [InlineData("effect x\n  sprites dot\n    life 0", "2:3: The life must be greater than zero.")]
    [InlineData("effect x loop 1\n  sprites dot\n    burst 2 1.5", "2:3: A burst lies outside")]
    [InlineData("group g\n  use g\neffect x\n  use g", "2:3: This group uses itself.")]
    [InlineData("effect x\n  use pair\neffect x", "3:1: The effect 'x' is defined twice.")]
    public void A_mistake_is_reported_where_it_is(string source, string expected)
    {
        workspace.Write("fx/z.effects", source);
        // Positions are line and column, both from 1: in "  sprites star" the unknown name starts
        // at column 11. Single makes sure that one mistake isn't reported twice.
        Assert.Contains($"fx/z.effects:{expected}", $"{Assert.Single(workspace.Pack().Problems)}");
    }

    [Fact]
    public void A_table_is_refused_once_its_effect_is_gone()
    {
        workspace.Write("fx/a.effects", "effect fx_a\n  use pair");
        // The column header "name -> fx/go" makes each value a reference, so fx_a must exist as
        // fx/go/fx_a.
        workspace.Write("exlfile/scenefxecont.table.json", """[["id", "name -> fx/go"], [1, "fx_a"]]""");
        Assert.Empty(workspace.Pack().Problems);

        // Only the effect file changes here. The second pack must still check the untouched table
        // against what now exists.
        workspace.Write("fx/a.effects", "effect fx_b\n  use pair");
        Assert.Contains("There is no 'fx/go/fx_a'.", $"{Assert.Single(workspace.Pack().Problems)}");
    }
}
