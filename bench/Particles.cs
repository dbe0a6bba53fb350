/*
 * Fills a world with looping particle emitters, runs it until the effects are populated, then
 * measures 600 frames and yields their median time and their garbage. A frame simulates each
 * emitter by one fixed step and then culls the render queue for a camera that stands still.
 * Nothing happens until the caller enumerates the results, and the app is disposed when that
 * enumeration ends.
 */
using System.Diagnostics;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>The CPU time and garbage of a steady frame with many particles, up to the finished vertices.</summary>
static class Particles
{
    /// <summary>
    /// Count is the particles emitted per second by all emitters together, 5000 / 50 = 100 each.
    /// The number alive also depends on their lifetime, so the result reads it from the emitters.
    /// </summary>
    const int Count = 5000, Emitters = 50, Frames = 600;
    const float FrameSeconds = 1 / 60f;

    static readonly TimeSpan WarmUp = TimeSpan.FromSeconds(3);

    public static IEnumerable<Result> Run()
    {
        using var app = new App(new AppSetup { FixedDelta = FrameSeconds });
        var camera = app.World.Create("camera").Add<Camera>();
        // ToArray matters: a lazy query would add new emitters each time Frame enumerates it.
        var emitters = Enumerable.Range(0, Emitters).Select(i => AddEmitter(app, i)).ToArray();
        var toCamera = camera.ViewMatrix;
        var view = new ViewConstants { WorldToCamera = toCamera, WorldToClip = toCamera * camera.ProjectionMatrix };
        for (var start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start) < WarmUp;) Frame();

        // Allocated before the counter is read, so the array is not charged to the frames.
        var times = new double[Frames];
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            Frame();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        // Taken before the sum and the result text, which allocate themselves. The limit is 0, so
        // a single byte fails.
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;

        var alive = emitters.Sum(static emitter => emitter.Particles.Length);
        yield return new Result($"{alive:N0} particles in {Emitters} emitters, ms a frame", Race.Median(times));
        yield return new Result("  allocated bytes", allocated, 0);

        // The headless device would copy every vertex, so the frame ends before the draws are flushed.
        void Frame()
        {
            foreach (var emitter in emitters) emitter.Simulate(FrameSeconds);
            app.RenderPipeline.Queue.Cull(camera, view);
        }
    }

    static ParticleEmitter AddEmitter(App app, int index)
    {
        var emitter = app.World.Create("emitter").Add<ParticleEmitter>();
        // Depths run from 10 to 59, one emitter per unit.
        emitter.Transform.Position = new Vector3(0, 0, 10 + index);
        emitter.Settings = new EmitterSettings
        {
            Loop = true,
            Rate = Count / Emitters,
            Speed = new(1, 3),
            Spin = new(-90, 90),
            Gravity = 4,
            Drag = 2,
            SizeOverLife = new(new Keyframe(0, 0), new Keyframe(0.2f, 1), new Keyframe(1, 0)),
            ColorOverLife = new() { Keys = [new(0.5f, Color.White), new(1, Color.Clear)] },
        };
        emitter.Object.Add<BillboardRenderer>().SharedMaterial = app.RenderPipeline.DefaultMaterial;
        emitter.Play();
        return emitter;
    }
}
