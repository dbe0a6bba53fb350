using System.Numerics;

namespace Vorn.Engine;

public enum BillboardMode
{
    /// <summary>Faces the camera.</summary>
    Facing,

    /// <summary>Faces the camera with its top in the direction of flight, and is the longer the faster it flies.</summary>
    Stretched,

    /// <summary>Lies in the emitter's xz plane, with its top towards +z.</summary>
    Flat,
}

/// <summary>Draws each particle as one textured quad, whose height is the particle's size.</summary>
public sealed class BillboardRenderer : ParticleRenderer
{
    [Saved] public BillboardMode Mode { get; set; }

    [Saved] public SpriteSheet Sheet { get; set; } = new();

    /// <summary>Width divided by height.</summary>
    [Saved] public float Aspect { get; set; } = 1;

    /// <summary>For <see cref="BillboardMode.Stretched"/>: the quad trails the particle by this many seconds of flight.</summary>
    [Saved] public float Stretch { get; set; }

    /// <summary>Turns per second about the quad's own vertical axis, like a falling leaf.</summary>
    [Saved] public float Tumble { get; set; }

    private protected override int QuadsPerParticle => 1;

    private protected override float Reach(float size, float speed) => (size * float.Hypot(1, Aspect) / 2) + (speed * Stretch);

    private protected override void Write(
        ReadOnlySpan<Particle> particles, in ParticleSpace space, in ViewAxes view, Span<Vertex> vertices)
    {
        var (planeRight, planeUp) = Mode == BillboardMode.Flat
            ? (Vector3.Transform(Vector3.UnitX, space.Rotation), Vector3.Transform(Vector3.UnitZ, space.Rotation))
            : (view.Right, view.Up);
        for (var i = 0; i < particles.Length; i++)
        {
            ref readonly var particle = ref particles[i];
            var (center, half) = (space.PositionOf(particle), space.SizeOf(particle) / 2);
            var trail = Mode == BillboardMode.Stretched ? ProjectedVelocity(particle, space, view) : Vector2.Zero;
            var (sin, cos) = Heading(particle, trail);
            var (right, up) = ((planeRight * cos) - (planeUp * sin), (planeRight * sin) + (planeUp * cos));
            var extra = trail.Length() * Stretch / 2;
            var (uv, color) = (Sheet.UvOf(particle), Color.FromVector(space.ColorOf(particle)));
            new Quad(center - (up * extra), right * (half * Width(particle)), up * (half + extra), uv, color)
                .CopyTo(ref vertices.Slice(i * 4, 4)[0]);
        }
    }

    static Vector2 ProjectedVelocity(in Particle particle, in ParticleSpace space, in ViewAxes view)
    {
        var velocity = Vector3.TransformNormal(particle.Velocity, space.ToWorld);
        return new Vector2(Vector3.Dot(velocity, view.Right), Vector3.Dot(velocity, view.Up));
    }

    /// <summary>The sine and cosine of the clockwise angle from the plane's up to the quad's.</summary>
    static (float Sin, float Cos) Heading(in Particle particle, Vector2 trail)
    {
        if (trail.Near(Vector2.Zero)) return MathF.SinCos(float.DegreesToRadians(particle.Rotation));
        var direction = trail.Normalized();
        return (direction.X, direction.Y);
    }

    float Width(in Particle particle) =>
        Tumble == 0 ? Aspect : Aspect * MathF.Cos(MathF.Tau * (particle.Seed + (Tumble * particle.Age * particle.Life)));
}
