using System.Buffers;
using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// Draws the particles of the emitter on the same object as quads, in one draw call. If its object is on the UI layer when it
/// is enabled, it is drawn among the canvases by its sorting order; otherwise among the scene's transparent draws.
/// </summary>
public abstract class ParticleRenderer : Renderer, ICanvasLayer
{
    static readonly int[] QuadIndices = [0, 1, 2, 2, 3, 0];

    ParticleEmitter? emitter;
    bool isCanvasLayer;

    private protected ParticleRenderer() { }

    public override (Vector3 Min, Vector3 Max) Bounds
    {
        get
        {
            if (Particles.IsEmpty) return (Transform.Position, Transform.Position);
            var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            var (size, speedSquared) = (0f, 0f);
            foreach (ref readonly var particle in Particles)
            {
                min = Vector3.MinNative(min, particle.Position);
                max = Vector3.MaxNative(max, particle.Position);
                size = float.MaxNative(size, particle.StartSize);
                speedSquared = float.MaxNative(speedSquared, particle.Velocity.LengthSquared());
            }
            var space = new ParticleSpace(emitter!);
            (min, max) = Aabb.Transform((min, max), space.ToWorld);
            var margin = new Vector3(Reach(size * space.LargestGrowth, MathF.Sqrt(speedSquared)) * space.Scale);
            return (min - margin, max + margin);
        }
    }

    internal override bool HasContent => !isCanvasLayer && CanDraw;

    private protected abstract int QuadsPerParticle { get; }

    ReadOnlySpan<Particle> Particles => (emitter ??= Object.Get<ParticleEmitter>()).Exists() ? emitter!.Particles : [];

    bool CanDraw => !Particles.IsEmpty && SharedMaterial.Exists();

    bool ICanvasLayer.IsDrawnBy(Camera? camera) => camera != null && (camera.Layers & Layers.UI) != 0 && CanDraw;

    void ICanvasLayer.Draw(IPainter painter)
    {
        var count = Particles.Length * QuadsPerParticle * 4;
        var vertices = ArrayPool<Vertex>.Shared.Rent(count);
        Write(Particles, new ParticleSpace(emitter!), ViewAxes.Screen, vertices);
        var (material, texture) = (SharedMaterial, SharedMaterial!.MainTexture);
        for (var i = 0; i < count; i += 4)
        {
            painter.Draw(vertices.AsSpan(i, 4), QuadIndices, material, texture, Matrix4x4.Identity);
        }
        ArrayPool<Vertex>.Shared.Return(vertices);
        MarkVisible(App.Clock.Frame);
    }

    internal override void Submit(DrawList draws)
    {
        var vertices = draws.AddQuads(Particles.Length * QuadsPerParticle, SharedMaterial!);
        var camera = draws.Camera.Transform;
        Write(Particles, new ParticleSpace(emitter!), new ViewAxes(camera.Right, camera.Up, camera.Forward), vertices);
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        isCanvasLayer = Object.Layer == Layers.UI;
        if (isCanvasLayer) App.Canvases.Add(this);
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        if (isCanvasLayer) App.Canvases.Remove(this);
    }

    /// <summary>How far the geometry of a particle with this size and speed can extend from its position.</summary>
    private protected abstract float Reach(float size, float speed);

    /// <summary>Writes four world-space vertices for each quad of each particle.</summary>
    private protected abstract void Write(
        ReadOnlySpan<Particle> particles, in ParticleSpace space, in ViewAxes view, Span<Vertex> vertices);
}
