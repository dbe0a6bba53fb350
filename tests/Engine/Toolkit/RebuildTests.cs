/*
 * Draws a test canvas frame by frame and checks when graphics regenerate their geometry, what
 * reaches the painter, and that steady frames allocate nothing. Probe counts its own Populate
 * calls and can run a callback in the middle of a rebuild, which lets a test dirty other graphics
 * or throw at that moment. Most expectations compare build counts or vertices before and after one
 * change, so the order of the Draw calls inside a test matters.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class RebuildTests : IDisposable
{
    readonly CanvasStage fixture = new();

    public void Dispose() => fixture.Dispose();

    Probe AddProbe(float x = 0, float y = 0)
    {
        var probe = fixture.World.Create("probe", fixture.Canvas.Transform).Add<Probe>();
        probe.Transform.Position = new Vector3(x, y, 0);
        return probe;
    }

    [Fact]
    public void Only_dirty_graphics_are_rebuilt()
    {
        var (still, busy) = (AddProbe(), AddProbe());
        fixture.Draw();
        Assert.Equal((1, 1), (still.Builds, busy.Builds));

        // The first vertex stays white because it belongs to the probe created first, which is
        // also drawn first. Assigning black a second time is no change, so busy ends at two builds
        // rather than three.
        busy.Color = Color.Black;
        Assert.Equal(Color32.White, fixture.Draw().Vertices.First().Color);
        busy.Color = Color.Black;
        fixture.Draw();
        Assert.Equal((1, 2), (still.Builds, busy.Builds));

        // Moving or rotating does not rebuild; resizing does.
        busy.Transform.Position = new Vector3(60, 110, 0);
        // The last vertex of a probe's quad sits at its local origin. The canvas scales about (50,
        // 100), so a point 10 units away on both axes moves from (60, 110) to (70, 120) when the
        // scale doubles.
        Assert.Equal(new Vector2(60, 110), fixture.Draw().Vertices.Last().Position.Xy());
        fixture.Canvas.Transform.LocalScale = new Vector3(2);
        Assert.Equal(new Vector2(70, 120), fixture.Draw().Vertices.Last().Position.Xy());
        Assert.Equal(2, busy.Builds);
        busy.Transform.Rect!.SetWidth(33);
        fixture.Draw();
        Assert.Equal((1, 3), (still.Builds, busy.Builds));
    }

    [Fact]
    public void Graphic_far_off_screen_is_rebuilt_when_it_returns()
    {
        var probe = AddProbe(5000, 5000);
        for (var i = 0; i < 3; i++)
        {
            // Dirtying a graphic this far out builds nothing, yet the request must be kept: the
            // first frame back in view has to show it.
            probe.MarkVerticesDirty();
            Assert.Empty(fixture.Draw().Batches);
        }
        Assert.Equal(0, probe.Builds);
        probe.Transform.Position = default;
        Assert.Single(fixture.Draw().Batches);

        // Just off screen, the graphic is rebuilt but not drawn.
        probe.MarkVerticesDirty();
        probe.Transform.Position = new Vector3(150, 0, 0);
        Assert.Empty(fixture.Draw().Batches);
        Assert.Equal(2, probe.Builds);
    }

    [Fact]
    public void Graphic_may_dirty_others_during_its_rebuild()
    {
        var (before, builder, after) = (AddProbe(), AddProbe(), AddProbe());
        // The callback runs while builder is being built, after before was built in white.
        // Expecting 0 for before therefore means it is built again within the same frame.
        builder.OnBuilt = () => before.Color = after.Color = Color.Black;
        Assert.Equal([0, 255, 0], fixture.Draw().Vertices.Chunk(4).Select(quad => (int)quad[0].Color.R));
        // Two graphics that keep dirtying each other must not hang the frame.
        before.OnBuilt = builder.MarkVerticesDirty;
        builder.OnBuilt = before.MarkVerticesDirty;
        before.MarkVerticesDirty();
        fixture.Draw();
        // One build comes from the earlier frame and at least one from this one; the upper bound
        // shows that repeated passes within a frame are limited.
        Assert.InRange(builder.Builds, 2, 10);
    }

    [Fact]
    public void Failed_rebuild_is_logged_and_other_graphics_are_drawn()
    {
        // The probe throws after adding its quad, so four vertices in total mean that the partial
        // geometry is left out. The second frame adds no log line: a failed rebuild is not retried
        // until something dirties the graphic.
        AddProbe().OnBuilt = () => throw new InvalidOperationException("on purpose");
        AddProbe();
        Assert.Equal(4, fixture.Draw().Vertices.Count());
        fixture.Draw();
        Assert.Equal(LogKind.Exception, Assert.Single(fixture.Stage.Lines).Kind);
    }

    [Fact]
    public void Modifiers_get_the_finished_geometry()
    {
        var image = fixture.AddImage(1);
        var shift = image.Object.Add<Shift>();
        Assert.Equal(new Vector2(3, 10), fixture.Draw().Vertices.First().Position.Xy());
        // Switching the modifier off must bring X back to 0, so the shift may not accumulate in
        // the image's own geometry.
        shift.Enabled = false;
        Assert.Equal(new Vector2(0, 10), fixture.Draw().Vertices.First().Position.Xy());
    }

    [Fact]
    public void Listener_is_notified_of_a_change_immediately_and_may_react()
    {
        var image = fixture.AddImage(1);
        // The setter has to store its value before notifying, or white would overwrite the
        // listener's colour. The nested assignments must also stop notifying at some point for the
        // test to end.
        image.VerticesChanged += () => image.Color = Color.Clear;
        image.Color = Color.White;
        Assert.Equal(Color.Clear, image.Color);
    }

    [Fact]
    public void Consecutive_graphics_with_the_same_texture_and_material_share_a_batch()
    {
        var textures = new[] { new Texture2D(1, 1), new Texture2D(1, 1) };
        for (byte i = 0; i < 6; i++)
        {
            var image = fixture.AddImage(i);
            // Images 0 to 3 use the first texture, 4 and 5 the second, and image 1 has its own
            // material. That splits the draw order into 0, 1, 2-3 and 4-5; image 0 can't join 2-3
            // without being drawn out of order. Destroying the first texture leaves just the last
            // pair.
            image.Sprite = new Sprite(textures[i / 4], new Rect(0, 0, 1, 1), default);
            if (i == 1) image.Material = new Material(fixture.Stage.App.RenderPipeline.DefaultMaterial);
        }
        Assert.Equal([4, 4, 8, 8], fixture.Draw().Batches.Select(batch => batch.Vertices.Length));
        textures[0].Destroy();
        Assert.Equal(8, Assert.Single(fixture.Draw().Batches).Vertices.Length);
    }

    [Fact]
    public void Neither_idle_frames_nor_full_rebuilds_allocate()
    {
        var images = Enumerable.Range(0, 200).Select(i => fixture.AddImage((byte)i)).ToArray();
        images[0].Object.Add<Mask>();
        var canvases = fixture.Stage.App.Canvases;
        var painter = new NullPainter();

        long GarbageOf(Action change)
        {
            // Warm-up frames let buffers reach their final size, so that only the cost of a
            // repeated frame is measured.
            for (var warmUp = 0; warmUp < 3; warmUp++) Frame(change);
            return Garbage.Of(() => Frame(change));
        }

        void Frame(Action change)
        {
            change();
            canvases.Rebuild();
            canvases.Draw(fixture.Camera, painter);
        }

        Assert.Equal(0, GarbageOf(() => { }));
        var shade = 0f;
        Assert.Equal(0, GarbageOf(() =>
        {
            // A new shade each frame makes every assignment a real change; an equal colour would
            // skip the rebuild and prove nothing.
            shade += 0.01f;
            foreach (var image in images)
            {
                image.Color = new Color(shade, 0, 0);
                image.Transform.LocalPosition = new Vector3(shade, 0, 0);
                image.Transform.SiblingIndex = 0;
            }
        }));
    }

    sealed class Probe : Graphic
    {
        public int Builds;
        public Action? OnBuilt;

        protected override void Populate(Geometry into)
        {
            // Counted first and reported last, so a build whose callback throws is still counted
            // and its quad is already in the geometry.
            Builds++;
            into.AddQuad(new Rect(0, 0, 10, 10), default, Color);
            OnBuilt?.Invoke();
        }
    }

    sealed class Shift : MeshModifier
    {
        protected internal override void Modify(Geometry geometry)
        {
            // Iterating by reference edits the vertices in place.
            foreach (ref var vertex in geometry.Vertices) vertex.Position.X += 3;
        }
    }

    sealed class NullPainter : IPainter
    {
        public void Draw(
            ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, Material? material, Texture? texture,
            in Matrix4x4 toWorld)
        {
        }
    }
}
