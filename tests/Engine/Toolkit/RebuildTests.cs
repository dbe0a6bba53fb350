using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class RebuildTests : IDisposable
{
    readonly Easel easel = new();

    public void Dispose() => easel.Dispose();

    Probe AddProbe(float x = 0, float y = 0)
    {
        var probe = easel.World.Create("probe", easel.Canvas.Transform).Add<Probe>();
        probe.Transform.Position = new Vector3(x, y, 0);
        return probe;
    }

    [Fact]
    public void Only_graphics_that_have_changed_are_built_anew()
    {
        var (still, busy) = (AddProbe(), AddProbe());
        easel.Draw();
        Assert.Equal((1, 1), (still.Builds, busy.Builds));

        busy.Color = Color.Black;
        Assert.Equal(Color32.White, easel.Draw().Vertices.First().Color);
        busy.Color = Color.Black;
        easel.Draw();
        Assert.Equal((1, 2), (still.Builds, busy.Builds));

        // Moving or turning builds nothing, another size does.
        busy.Transform.Position = new Vector3(60, 110, 0);
        Assert.Equal(new Vector2(60, 110), easel.Draw().Vertices.Last().Position.Xy());
        easel.Canvas.Transform.LocalScale = new Vector3(2);
        Assert.Equal(new Vector2(70, 120), easel.Draw().Vertices.Last().Position.Xy());
        Assert.Equal(2, busy.Builds);
        busy.Transform.Rect!.SetWidth(33);
        easel.Draw();
        Assert.Equal((1, 3), (still.Builds, busy.Builds));
    }

    [Fact]
    public void What_is_hidden_far_away_is_built_when_it_comes_back()
    {
        var probe = AddProbe(5000, 5000);
        for (var i = 0; i < 3; i++)
        {
            probe.MarkVerticesDirty();
            Assert.Empty(easel.Draw().Batches);
        }
        Assert.Equal(0, probe.Builds);
        probe.Transform.Position = default;
        Assert.Single(easel.Draw().Batches);

        // Just off the screen it is built, but not drawn.
        probe.MarkVerticesDirty();
        probe.Transform.Position = new Vector3(150, 0, 0);
        Assert.Empty(easel.Draw().Batches);
        Assert.Equal(2, probe.Builds);
    }

    [Fact]
    public void A_graphic_may_change_others_while_it_is_built()
    {
        var (before, builder, after) = (AddProbe(), AddProbe(), AddProbe());
        builder.WhenBuilt = () => before.Color = after.Color = Color.Black;
        Assert.Equal([0, 255, 0], easel.Draw().Vertices.Chunk(4).Select(quad => (int)quad[0].Color.R));
        // Two that change each other for ever don't hold up the frame.
        before.WhenBuilt = builder.MarkVerticesDirty;
        builder.WhenBuilt = before.MarkVerticesDirty;
        before.MarkVerticesDirty();
        easel.Draw();
        Assert.InRange(builder.Builds, 2, 10);
    }

    [Fact]
    public void One_that_fails_is_logged_and_the_others_are_drawn()
    {
        AddProbe().WhenBuilt = () => throw new InvalidOperationException("on purpose");
        AddProbe();
        Assert.Equal(4, easel.Draw().Vertices.Count());
        easel.Draw();
        Assert.Equal(LogKind.Exception, Assert.Single(easel.Stage.Lines).Kind);
    }

    [Fact]
    public void Modifiers_get_the_finished_geometry()
    {
        var image = easel.AddImage(1);
        var shift = image.Object.Add<Shift>();
        Assert.Equal(new Vector2(3, 10), easel.Draw().Vertices.First().Position.Xy());
        shift.Enabled = false;
        Assert.Equal(new Vector2(0, 10), easel.Draw().Vertices.First().Position.Xy());
    }

    [Fact]
    public void A_change_is_told_at_once_and_the_listener_may_answer_it()
    {
        var image = easel.AddImage(1);
        image.VerticesChanged += () => image.Color = Color.Clear;
        image.Color = Color.White;
        Assert.Equal(Color.Clear, image.Color);
    }

    [Fact]
    public void Neighbours_with_the_same_texture_and_material_share_a_batch()
    {
        var textures = new[] { new Texture2D(1, 1), new Texture2D(1, 1) };
        for (byte i = 0; i < 6; i++)
        {
            var image = easel.AddImage(i);
            image.Sprite = new Sprite(textures[i / 4], new Rect(0, 0, 1, 1), default);
            if (i == 1) image.Material = new Material(easel.Stage.App.Renderer.DefaultMaterial);
        }
        Assert.Equal([4, 4, 8, 8], easel.Draw().Batches.Select(batch => batch.Vertices.Length));
        textures[0].Destroy();
        Assert.Equal(8, Assert.Single(easel.Draw().Batches).Vertices.Length);
    }

    [Fact]
    public void An_idle_frame_makes_no_garbage_and_neither_does_one_in_which_all_changes()
    {
        var images = Enumerable.Range(0, 200).Select(i => easel.AddImage((byte)i)).ToArray();
        images[0].Object.Add<Mask>();
        var canvases = easel.Stage.App.Canvases;
        var painter = new Nobody();

        long Garbage(Action change)
        {
            for (var warmUp = 0; warmUp < 3; warmUp++) Frame(change);
            var before = GC.GetAllocatedBytesForCurrentThread();
            Frame(change);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        void Frame(Action change)
        {
            change();
            canvases.Rebuild();
            canvases.Draw(easel.Camera, painter);
        }

        Assert.Equal(0, Garbage(() => { }));
        var shade = 0f;
        Assert.Equal(0, Garbage(() =>
        {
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
        public Action? WhenBuilt;

        protected override void Populate(Geometry into)
        {
            Builds++;
            into.AddQuad(new Rect(0, 0, 10, 10), default, Color);
            WhenBuilt?.Invoke();
        }
    }

    sealed class Shift : MeshModifier
    {
        protected internal override void Modify(Geometry geometry)
        {
            foreach (ref var vertex in geometry.Vertices) vertex.Position.X += 3;
        }
    }

    sealed class Nobody : IPainter
    {
        public void Draw(
            ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, Material? material, Texture? texture, in Matrix4x4 place)
        {
        }
    }
}
