/*
 * Checks particle simulation through the emitter's particle list, and drawing through the recorded
 * vertices and draw order of a render stage. Play creates and starts an emitter; Show then adds a
 * renderer and moves the emitter to z = 10, so a test that needs another position must set it
 * after Show. Tests that measure vertices simulate by hand and then set the clock scale to 0, so
 * that drawing adds no game time.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class ParticleTests : IDisposable
{
    /// <summary>
    /// A single particle, emitted at time 0 and living 10 s. Simulating 5 s brings it to half its
    /// life, on which the expected curve values rest.
    /// </summary>
    static readonly EmitterSettings One = new() { Bursts = [new(0, 1)], Life = 10 };

    readonly RenderStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(1)]
    [InlineData(7)]
    [InlineData(200)]
    public void Emission_and_motion_do_not_depend_on_the_frame_rate(int steps)
    {
        // After the delay, the rate emits at 0, 0.1 and so on up to 1.7 s. The burst of 3 comes at
        // 0.5 s and, in the next loop, at 1.5 s.
        var timing = new EmitterSettings { Delay = 0.25f, Loop = true, Rate = 10, Bursts = [new(0.5f, 3)], Life = 10 };
        var emitter = Play(timing with { Velocity = new(4, 0, 0), Drag = 2, Gravity = 6 });
        for (var i = 0; i < steps; i++) emitter.Simulate(2f / steps);

        // In 1.75 s: 18 from the rate and two bursts. The oldest has flown for all of that time.
        Assert.Equal(24, emitter.Particles.Length);
        // Under drag 2 the speed falls as exp(-2t), and this is its integral over 1.75 s, about
        // 0.485. Gravity 6 tends to a fall speed of 6 / 2 = 3, so the drop is 3 * (1.75 - 0.485),
        // about 3.8.
        var travel = (1 - MathF.Exp(-2 * 1.75f)) / 2;
        var oldest = emitter.Particles.ToArray().MaxBy(static particle => particle.Age);
        VectorAssert.Near(new Vector3(4 * travel, -3 * (1.75f - travel), 0), oldest.Position);
    }

    [Fact]
    public void Stop_lets_particles_finish_and_play_starts_clean()
    {
        var emitter = Play(new() { Loop = true, Rate = 10, MaxParticles = 8 });
        emitter.Simulate(0.95f);
        // Play leaves a running emitter as it is. By 0.95 s the rate alone would have emitted ten,
        // but the cap holds them to 8.
        emitter.Play();
        Assert.Equal(8, emitter.Particles.Length);

        emitter.Stop();
        emitter.Simulate(0.5f);
        // The eight were born at 0 to 0.7 s, and the time is now 1.45 s, so only those of 0.5, 0.6
        // and 0.7 are younger than 1 s.
        Assert.Equal(3, emitter.Particles.Length);

        emitter.Play();
        emitter.Simulate(0.05f);
        // The three leftovers are gone; only the particle emitted at the new start exists.
        Assert.Equal(0.05f, Assert.Single(emitter.Particles.ToArray()).Age, 0.001f);
        Assert.Throws<InvalidOperationException>(() => Play(new() { Life = 0 }));
    }

    [Theory]
    [InlineData(SimulationSpace.Local, 7)]
    [InlineData(SimulationSpace.World, 5)]
    public void Prewarmed_particles_start_where_the_emitter_was_moved_after_play(SimulationSpace space, float x)
    {
        var emitter = Play(new() { Loop = true, Prewarm = true, Rate = 20, Space = space });
        var renderer = Show<BillboardRenderer>(emitter);
        // Prewarming must use this position, set after Play but before the first Simulate. World
        // particles then stay at 5, while local ones follow the emitter to 7.
        emitter.Transform.Position = new Vector3(5, 0, 0);
        emitter.Simulate(0.01f);
        emitter.Transform.Position = new Vector3(7, 0, 0);

        Assert.Equal(20, emitter.Particles.Length);
        VectorAssert.Near(new Vector3(x, 0, 0), (renderer.Bounds.Min + renderer.Bounds.Max) / 2);
    }

    /// <summary>
    /// A cone of 30 degrees keeps the upward part of a unit velocity above cos 30, about 0.866. On
    /// the circle the direction points outwards, so the position is 3 times the velocity.
    /// </summary>
    [Fact]
    public void Shapes_keep_positions_and_directions_within_their_limits()
    {
        (EmitterShape Shape, Predicate<Particle> Holds)[] cases =
        [
            (new(), static p => p.Position.Near(Vector3.Zero)),
            (new() { Kind = ShapeKind.Cone, Angle = 30, Radius = new(0, 2) },
                static p => p.Velocity.Y > 0.86f && p.Position.Length() <= 2),
            (new() { Kind = ShapeKind.Box, Size = new(2, 0, 6) }, static p => Math.Abs(p.Position.X) <= 1 && p.Velocity.Y == 1),
            (new() { Kind = ShapeKind.Circle, Radius = 3 }, static p => Vector3.Distance(p.Position, p.Velocity * 3) < 0.001f),
        ];
        foreach (var (shape, holds) in cases)
        {
            var emitter = Play(One with { Shape = shape, Speed = 1, Bursts = [new(0, 500)] });
            // A tiny step emits the burst but barely moves it, so each position is still the
            // starting point.
            emitter.Simulate(1e-7f);
            var particles = emitter.Particles.ToArray();
            Assert.True(Array.TrueForAll(particles, holds), $"{shape.Kind}");
            // About 250 of the 500 should lie on each side, so a lopsided shape fails here.
            Assert.InRange(particles.Count(static p => p.Position.X + p.Velocity.X > 0), 200, 300);
        }
    }

    [Fact]
    public void A_billboard_follows_its_curves_and_its_sheet()
    {
        var emitter = Play(One with
        {
            Size = 2,
            SizeOverLife = new(new Keyframe(0, 0), new Keyframe(1, 4)),
            ColorOverLife = new() { Keys = [new(0.25f, Color.White), new(0.75f, new Color(1, 0, 0, 0.2f))] },
        });
        // Halfway through one cycle of 3 cells the second is shown, cell 1 + 1 = 2. In a 2 by 2
        // sheet that is the lower left one, whose upper left corner has the UV (0, 0.5).
        Show<BillboardRenderer>(emitter).Sheet = new() { Columns = 2, Rows = 2, First = 1, Count = 3, Cycles = 1 };
        emitter.Simulate(5);
        stage.Stage.App.Clock.Scale = 0;

        var upperLeft = Assert.Single(stage.Draw()).Vertices[0];
        // Size 2 times the curve's 2 at half life makes 4, so the corner lies 2 from the centre
        // each way.
        VectorAssert.Near(new Vector3(-2, 2, 10), upperLeft.Position);
        Assert.Equal((new Vector2(0, 0.5f), (Color32)new Color(1, 0.5f, 0.5f, 0.6f)), (upperLeft.Uv, upperLeft.Color));
    }

    [Fact]
    public void A_stretched_billboard_trails_its_particle_within_the_bounds()
    {
        var emitter = Play(One with { Velocity = new(4, 0, 0) });
        var renderer = Show<BillboardRenderer>(emitter);
        renderer.Mode = BillboardMode.Stretched;
        renderer.Stretch = 0.5f;
        emitter.Simulate(0.25f);
        stage.Stage.App.Clock.Scale = 0;

        var (min, max) = DrawnBounds();
        // After 0.25 s at speed 4 the particle is at x = 1. Its length is 1 + 4 * 0.5 = 3,
        // reaching from 1.5 back to -1.5.
        VectorAssert.Near(new Vector3(-1.5f, -0.5f, 10), min);
        VectorAssert.Near(new Vector3(1.5f, 0.5f, 10), max);
        Assert.True(renderer.Bounds.Min.X <= min.X);
    }

    [Fact]
    public void A_ribbon_covers_its_path_from_tail_to_head()
    {
        var emitter = Play(One with { Rotation = 90, Size = 2 });
        Show<RibbonRenderer>(emitter).Ribbon = new() { Width = 0.5f, Tail = new(new Keyframe(0, 0), new Keyframe(1, 1)) };
        emitter.Simulate(5);
        stage.Stage.App.Clock.Scale = 0;

        // The path along +z is turned to +x, and the band faces the camera.
        var (min, max) = DrawnBounds();
        // At half life the tail has reached 0.5 of a path scaled to length 2, so x runs from 1 to
        // 2. The width is 0.5 * 2 = 1, half of it on each side.
        VectorAssert.Near(new Vector3(1, -0.5f, 10), min);
        VectorAssert.Near(new Vector3(2, 0.5f, 10), max);
    }

    [Fact]
    public void Particles_are_sorted_among_transparent_meshes()
    {
        stage.Add("near", 5, ShaderLibrary.Transparent);
        stage.Add("far", 15, ShaderLibrary.Transparent);
        var renderer = Show<BillboardRenderer>(Play(One));
        // Depths 15, 10 and 5 are drawn from far to near; a higher sorting order then outranks
        // depth.
        Assert.Equal("far particles near", stage.DrawOrder());
        renderer.SortingOrder = 1;
        Assert.Equal("far near particles", stage.DrawOrder());
    }

    [Fact]
    public void Particles_on_the_ui_layer_are_sorted_among_canvases()
    {
        foreach (var order in new[] { 1, 2 })
        {
            var canvas = stage.World.Create("canvas").Add<Canvas>();
            canvas.SortingOrder = order;
            canvas.Camera = stage.Camera;
            stage.World.Create("image", canvas.Transform).Add<RawImage>().Texture = new Texture2D(1, 1) { Name = $"{order}" };
        }
        var emitter = Play(One);
        emitter.Object.Layer = Layers.UI;
        var renderer = Show<BillboardRenderer>(emitter);
        renderer.SortingOrder = 1;
        // The particles share order 1 with the first canvas and are drawn after it.
        Assert.Equal("1 particles 2", stage.DrawOrder());
        renderer.Enabled = false;
        Assert.Equal("1 2", stage.DrawOrder());
    }

    [Fact]
    public void Five_thousand_particles_make_no_garbage_in_a_steady_frame()
    {
        var emitter = Play(new() { Loop = true, Rate = 6000, MaxParticles = 5000, Speed = 1, Gravity = 1, Drag = 1 });
        Show<BillboardRenderer>(emitter);
        var onCanvas = Play(One);
        onCanvas.Object.Layer = Layers.UI;
        Show<RibbonRenderer>(onCanvas);
        // These frames let the emitter fill up and one-time allocations happen before the bytes
        // are counted.
        stage.Stage.Step(frames: 70);

        var before = GC.GetAllocatedBytesForCurrentThread();
        stage.Stage.Step(frames: 10);

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        Assert.Equal(5000 * 6, stage.Draw()[0].Vertices.Count);
    }

    (Vector3 Min, Vector3 Max) DrawnBounds()
    {
        // Single also checks that the renderer made exactly one draw.
        var positions = Assert.Single(stage.Draw()).Vertices.ConvertAll(static vertex => vertex.Position);
        return (positions.Aggregate(Vector3.Min), positions.Aggregate(Vector3.Max));
    }

    ParticleEmitter Play(EmitterSettings settings)
    {
        var emitter = stage.World.Create("emitter").Add<ParticleEmitter>();
        emitter.Settings = settings;
        emitter.Play();
        return emitter;
    }

    /// <summary>Adds a renderer and moves the emitter in front of the camera.</summary>
    T Show<T>(ParticleEmitter emitter) where T : ParticleRenderer, new()
    {
        var renderer = emitter.Object.Add<T>();
        renderer.SharedMaterial = stage.MakeMaterial("particles", ShaderLibrary.Transparent);
        emitter.Transform.Position = new Vector3(0, 0, 10);
        return renderer;
    }
}
