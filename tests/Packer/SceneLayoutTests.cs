/*
 * Tests how a layout text becomes a scene: its walkable floor, scattered objects, baked light,
 * ground mesh and error messages. Each test passes extra statements to Compile, which appends them
 * to the shared Ground text, adds the Pieces and two materials, and returns the layout together
 * with the problems. The tests then query the layout, or compare the single problem.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class SceneLayoutTests : IDisposable
{
    /// <summary>
    /// A floor row gives a height and a z, so the deck is a humped bridge that rises from 0 at its
    /// ends to .5 in the middle.
    /// </summary>
    const string Pieces = """
        piece tower
          box 0 0 0 1 4 1 #ffffff
          block 0 0 1 1
        piece deck
          box 0 0 0 2 .1 5 #ffffff
          floor 2
            0 -2.5 | .5 0 | 0 2.5
        """;

    // A path northwards along x = 0 crosses a stream at z = 8.
    const string Ground = """
        ground -32 -16 32 16
        boundary 4
        light #ffffff -1 1 0
        path 1
          0 -10 | 0 14
        water 1.2
          -32 8 | 32 8

        """;

    readonly PackWorkspace workspace = new();

    public void Dispose() => workspace.Dispose();

    [Fact]
    public void Floor_follows_the_boundary_water_obstacles_and_decks()
    {
        // The group is turned by 180 degrees about (0, 8), which takes the tower from (-3, 8) in
        // the group to (3, 0) in the world.
        var layout = Compile("put 0 8 turn 180\n  deck 0 0 y 0 | tower -3 8").Layout!;
        Assert.Equal(0, layout.Floor(new(0, 0))!.Value, 0.02f);
        Assert.Equal(0.5f, layout.Floor(new(0.5f, 8))!.Value, 0.02f);
        Assert.NotNull(layout.Floor(new(-3, 0)));
        // Each null has its own cause: the tower stands at (3, 0), (3, 8) is in the stream away
        // from the deck, and (6, -5) is 6 from the path with a boundary of 4.
        Assert.Null(layout.Floor(new(3, 0)));
        Assert.Null(layout.Floor(new(3, 8)));
        Assert.Null(layout.Floor(new(6, -5)));
    }

    [Fact]
    public void Scattered_solids_never_hide_a_path_and_editing_one_rule_moves_no_other()
    {
        const string towers = "path 1\n  -20 0 | 20 0\nscatter tower\n  every 1.5 | x 5 15 | shore 1\n";
        var placed = Positions(towers);
        // The added path runs along z = 0 and a tower is 4 high. On the low-z side it would cover
        // the path, so it must keep 4 away, while on the other side it may stand closer.
        Assert.Contains(placed, static position => position.Z is > 1 and < 4);
        Assert.Contains(placed, static position => position.Z < -5);
        Assert.DoesNotContain(placed, static position => position.Z is > -4 and < 1);
        Assert.Equal(placed, Positions("scatter deck\n  every 6 | x -30 -10\n" + towers));

        List<Vector3> Positions(string text) =>
            [.. Compile(text).Layout!.Objects.Where(static item => item.Template == "tower").Select(static item =>
                item.Position)];
    }

    [Fact]
    public void Chunks_find_a_shadow_that_crosses_from_one_lightmap_into_the_next()
    {
        // The light comes from -x at 45 degrees, so the tower, 4 high with its far side at x = -1,
        // shades the ground up to about x = 3. That shadow crosses the chunk border at x = 0.
        var layout = Compile("put\n  tower -1.5 -4").Layout!;
        Assert.InRange(Light(new(-0.5f, -4)), 0, 70);
        Assert.InRange(Light(new(2, -4)), 0, 70);
        Assert.Equal(255, Light(new(4, -4)));
        Assert.Equal(255, Light(new(-4, -4)));

        byte Light(Vector2 point)
        {
            var chunk = layout.Objects.Single(item => item.Lightmap != null && item.Bounds.Contains(point));
            var (slot, placing) = chunk.Lightmap!.Value;
            // Turns the point into a fraction of the chunk from 0 to 1, then scales it by X and Y
            // and shifts it by Z and W to the chunk's part of the lightmap.
            var uv = ((point - chunk.Bounds.Min) / chunk.Bounds.Size * placing.AsVector2()) + new Vector2(placing.Z, placing.W);
            var image = layout.BakeLightmap(slot);
            return image.Pixels[(((int)(uv.Y * image.Height) * image.Width) + (int)(uv.X * image.Width)) * 4];
        }
    }

    [Fact]
    public void Ground_faces_up_and_has_no_cracks_within_or_between_chunks()
    {
        var layout = Compile("").Layout!;
        // Two triangles that share an edge and face the same way run along it in opposite
        // directions, so an inner edge without its reverse is a crack. Corners are compared
        // exactly, in world coordinates, also across chunks. Edges on the outer rim have one
        // triangle only and are left out below.
        var edges = new HashSet<(Vector3 From, Vector3 To)>();
        foreach (var area in layout.Chunks.Select(static chunk => chunk.Area))
        {
            var mesh = GroundMesh.Ground(layout.Terrain, area);
            foreach (var corners in mesh.Triangles.Select(index =>
                mesh.Vertices[index].Position + area.Center.AtHeight(0)).Chunk(3))
            {
                Assert.True(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Y > 0);
                edges.UnionWith([(corners[0], corners[1]), (corners[1], corners[2]), (corners[2], corners[0])]);
            }
        }
        var inner = layout.Terrain.Extent.Grown(-0.1f);
        Assert.DoesNotContain(edges, edge =>
            inner.Contains(((edge.From + edge.To) / 2).OnGround()) && !edges.Contains((edge.To, edge.From)));
    }

    [Theory]
    [InlineData("forest 1 2", "8:1: Unknown statement 'forest'.")]
    [InlineData("ground 0 0 20 16", "8:15: The ground's width and depth must be positive multiples of 16.")]
    [InlineData("water 1", "8:1: Expected indented rows of x and z.")]
    [InlineData("put\n  tower 40 0", "9:3: This is outside the ground.")]
    [InlineData("put\n  towr 4 0", "9:3: There is no piece or template 'towr'.")]
    [InlineData("put\n  fx_snow 4 0", "9:3: There is no effect 'fx_snow'.")]
    [InlineData("scatter tower oak", "8:15: There is no piece of scenery 'oak'.")]
    [InlineData("scatter tower\n  every 0", "9:9: The spacing must be at least 0.25.")]
    public void Errors_name_the_line_and_the_reason(string text, string expected) =>
        Assert.Equal($"scene/test.layout:{expected}", Assert.Single(Compile(text).Problems).ToString());

    (SceneLayout? Layout, List<Problem> Problems) Compile(string text)
    {
        var sources = new SourceSet(
        [
            Write("scene/test.layout", Ground + text), Write("scene/go/test.scenery", Pieces),
            Write("scene/mat/meadow.material.json", "{}"), Write("scene/mat/stream.material.json", "{}"),
        ]);
        var scenery = new SceneryCompiler();
        var scenes = new SceneCompiler(scenery);
        sources.Compile([scenery, scenes]);
        return (scenes.Layouts.SingleOrDefault(), sources.Problems);
    }

    Source Write(string path, string text)
    {
        workspace.Write(path, text);
        return new Source(path, Path.Combine(workspace.Sources, path));
    }
}
