/*
 * Tests the scenery language: how repeats, groups and random numbers place cards, solids,
 * obstacles and floors, and where mistakes are reported. Compile writes the text and the shared
 * Images to a temporary workspace and runs the compiler over them. Model builds on it for valid
 * text: it requires that there are no problems and returns the piece called sample.
 */
using System.Numerics;
using Vorn.Engine.Platform;

namespace Vorn.Packing.Tests;

public class SceneryTests
{
    const string Images = """
        image leaf shadow
          wash 0 0 1 0 1 .5 0 .5 #00ff00 round 0
        image berry
          dot 0 0 .2 #ff0000
        """;

    [Fact]
    public void Options_nest_and_expressions_follow_the_innermost_repeat()
    {
        // Take the second card: x is -1 * 2 + 1 = -1, and 0>10 gives y = 5 halfway through three
        // rounds. Scale 2 makes that (-2, 10, 0), 0>4 adds z = 2, and yaw 90 turns it to (2, 10,
        // 2). Options thus nest from left to right, with the scale innermost.
        var model = Model("""
            shape sprig
              card leaf $x*2+1 0>10 0 1
            piece sample
              repeat 3 yaw 90 at 0 0 0>4 scale 2
                use sprig with x -1
            """);

        Vector3[] expected = [new(0, 0, 2), new(2, 10, 2), new(4, 20, 2)];
        Assert.Equal(expected, model.Cards.Select(card => card.Position), (a, b) => Vector3.Distance(a, b) < 1e-4f);
        Assert.All(model.Cards, card => Assert.Equal(2, card.Size, 1e-4f));
    }

    [Fact]
    public void Random_numbers_stay_in_range_and_do_not_depend_on_other_pieces()
    {
        const string Sample = "piece sample\n  repeat 20\n    card leaf 2~3 0 0 1\n";
        var alone = Model(Sample).Cards.Select(card => card.Position.X).ToList();

        Assert.All(alone, x => Assert.InRange(x, 2, 3));
        Assert.Equal(20, alone.Distinct().Count());
        // The values must be exactly equal, although another piece with a random number now comes
        // first.
        Assert.Equal(alone, Model("piece other\n  card leaf 0~1 0 0 1\n" + Sample).Cards.Select(card => card.Position.X));
    }

    [Fact]
    public void Solid_lists_its_outside_before_what_that_hides()
    {
        var solid = Model("piece sample\n  box 0 0 0 1 1 1 #ff0000\n  box 0 -.1 0 2 2 2 #00ff00").Solid;
        // The green box encloses the red one but is written second. Five of its faces take six
        // indices each, so index 30 must already be red, with a green of 0.
        var greens = solid.Triangles.Select(index => solid.Vertices[index].Color.G).ToList();
        Assert.Equal(1, greens[0]);
        Assert.Equal(0, greens[5 * 6]);
    }

    // The outline is drawn from back faces, so a solid that is inside out turns into a blot of ink.
    [Theory]
    [InlineData("box 0 -1 0 2 2 2 #ffffff taper .5")]
    [InlineData("rock 0 -1 0 1 2 #ffffff #ffffff #ffffff")]
    [InlineData("peak 0 -1 0 1 2 #ffffff #ffffff #ffffff")]
    [InlineData("roof 0 0 0 4 1 2 #ffffff #ffffff #ffffff trim .001")]
    [InlineData("roof 0 0 0 4 1 4 #ffffff #ffffff #ffffff trim .001 sides 6 lift .3")]
    public void Solids_face_outwards_also_when_mirrored(string primitive)
    {
        foreach (var scale in new[] { "1", "-1 1 1" })
        {
            var solid = Model($"piece sample\n  group scale {scale}\n    {primitive}").Solid;
            var triangles = solid.Triangles.Select(index => solid.Vertices[index].Position).Chunk(3);
            // Adds up the signed volumes of the tetrahedra between the origin and each triangle,
            // which give a positive sum when the corners wind outwards and a negative one for a
            // solid turned inside out. A plain box of 2 by 2 by 2 would give 8, the upper limit.
            var signedVolume = triangles.Sum(corner => Vector3.Dot(corner[0], Vector3.Cross(corner[1], corner[2]))) / 6;
            Assert.InRange(signedVolume, 1, 8);
        }
    }

    [Fact]
    public void Obstacles_and_floors_move_with_their_group()
    {
        var model = Model("""
            piece sample
              card leaf 0 0 0 1
              group at 10 1 0 yaw 90
                block 0 0 4 2
                floor 2
                  .5 3 | 0 -3
            """);

        // Yaw 90 turns the block of 4 by 2, so it reaches 1 along x and 2 along z from (10, 1, 0),
        // and its largest corner is (11, 1, 2). Rounding removes the rotation's error.
        Assert.Equal(new Vector3(11, 1, 2), Vector3.Round(Assert.Single(model.Obstacles).Aggregate(Vector3.Max)));
        // The row with height .5 at z = 3 lands at x = 13 and y = 1.5; the other lands at x = 7
        // and y = 1.
        Assert.All(model.Floor.Vertices, vertex => Assert.Equal(vertex.Position.X > 10 ? 1.5f : 1, vertex.Position.Y));
        // Blocks and floors draw nothing, which is why the piece also needs a card to be accepted.
        Assert.False(model.HasSolid);
    }

    [Fact]
    public void Card_shows_and_shades_with_its_own_image()
    {
        var (sources, compiler) = Compile("piece sample\n  card leaf 0 0 0 2 roll 90\n  card berry 0 0 0 1");
        var atlas = new SkiaImageCodec().Decode(sources.FindAsset("scene/tex/foliage")!.Bytes)!;
        var (leaf, berry) = (compiler.Find("sample")!.Cards[0] with { Stretch = 1 }, compiler.Find("sample")!.Cards[1]);

        Assert.Equal([0, 255, 0, 255], MiddleOf(leaf));
        Assert.Equal([255, 0, 0, 255], MiddleOf(berry));
        // The wash covers the image's full width but half its height. Without the roll, two points
        // at the same height would be equally opaque; the roll turns the split sideways, so here
        // they differ.
        Assert.Equal((1, 0), (leaf.OpacityAt(new(-0.5f, 1.5f)), leaf.OpacityAt(new(0.5f, 1.5f))));
        Assert.Equal((true, false), (leaf.CastsShadow, berry.CastsShadow));

        byte[] MiddleOf(Card card)
        {
            var pixel = card.Uvs().Aggregate(Vector2.Add) / 4 * new Vector2(atlas.Width, atlas.Height);
            return atlas.Pixels.AsSpan((((int)pixel.Y * atlas.Width) + (int)pixel.X) * 4, 4).ToArray();
        }
    }

    /// <summary>
    /// Mistakes of a whole definition, such as one that uses itself, are reported at 1:1, where the
    /// definition starts, and not at the statement inside it.
    /// </summary>
    [Theory]
    [InlineData("  card oak 0 0 0 1", 2, 8, "There is no image 'oak'.")]
    [InlineData("  use trunk", 2, 7, "There is no definition 'trunk'.")]
    [InlineData("  use sample", 1, 1, "This definition uses itself.")]
    [InlineData("  card leaf 0 $y 0 1", 2, 15, "Unknown variable '$y'.")]
    [InlineData("  card leaf 0 1~x 0 1", 2, 15, "Expected a number, found '1~x'.")]
    [InlineData("  group scale 0", 2, 15, "A scale can't be 0.")]
    [InlineData("  cone 0 0 0", 2, 3, "Unknown statement 'cone'.")]
    [InlineData("  block 0 0 1", 1, 1, "This piece has nothing to draw.")]
    [InlineData("shape sample", 2, 7, "'sample' is already defined in scene/go/a.scenery.")]
    public void Mistake_is_reported_at_its_position(string line, int row, int column, string text) =>
        Assert.Equal([new Problem("scene/go/a.scenery", row, column, text)], Compile($"piece sample\n{line}").Sources.Problems);

    static SceneryModel Model(string scenery)
    {
        var (sources, compiler) = Compile(scenery);
        Assert.Empty(sources.Problems);
        return compiler.Find("sample")!;
    }

    static (SourceSet Sources, SceneryCompiler Compiler) Compile(string scenery)
    {
        // The workspace is disposed on return, so callers can use only what the compilation has
        // already read or built.
        using var workspace = new PackWorkspace();
        var sources = new SourceSet([Add("scene/go/a.scenery", scenery), Add("a.cards", Images)]);
        var compiler = new SceneryCompiler();
        sources.Compile([compiler]);
        return (sources, compiler);

        Source Add(string path, string text)
        {
            workspace.Write(path, text);
            return new Source(path, Path.Combine(workspace.Sources, path));
        }
    }
}
