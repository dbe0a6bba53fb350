/*
 * Builds a strip of quads along a path for each particle. The Write that takes all particles gives
 * each an equal slice of the vertices, and the other Write fills that slice row by row from tail
 * to head. CrossSection finds the two edges of a row in the ribbon's own space, with Sample
 * reading between the points, and a matrix then takes the row to world space. The slices are cut
 * by QuadsPerParticle, so it must match the number of quads that the loops write.
 */
using System.Numerics;

namespace Vorn.Engine;

/// <summary>Draws each particle as a <see cref="Engine.Ribbon"/>, turned about the emitter's y axis by its rotation.</summary>
public sealed class RibbonRenderer : ParticleRenderer
{
    /// <summary>The distance of the path's farthest point from the particle.</summary>
    float radius = 1;

    [Saved]
    public Ribbon Ribbon
    {
        get;
        set
        {
            // The default ribbon is set without this setter, but the initial radius of 1 already
            // fits its farthest point, (0, 0, 1).
            field = value;
            radius = value.Path.Max(static point => point.Length());
        }
    } = new();

    private protected override int QuadsPerParticle => Ribbon.Segments * (Ribbon.ColorsAcross.Length - 1);

    private protected override float Reach(float size, float speed) => size * (radius + Ribbon.Width);

    private protected override void Write(
        ReadOnlySpan<Particle> particles, in ParticleSpace space, in ViewAxes view, Span<Vertex> vertices)
    {
        var stride = QuadsPerParticle * 4;
        for (var i = 0; i < particles.Length; i++) Write(particles[i], space, view.Forward, vertices.Slice(i * stride, stride));
    }

    /// <summary>Interpolates between the points; <paramref name="along"/> is clamped to 0 to 1.</summary>
    static Vector3 Sample(Vector3[] points, float along)
    {
        var position = Math.Clamp(along, 0, 1) * (points.Length - 1);
        // With three points, 0.75 gives position 1.5, halfway between points 1 and 2. At the very
        // end the position is 2, and the limit keeps index + 1 inside the array.
        var index = Math.Min((int)position, points.Length - 2);
        return Vector3.Lerp(points[index], points[index + 1], position - index);
    }

    void Write(in Particle particle, in ParticleSpace space, Vector3 viewDirection, Span<Vertex> vertices)
    {
        var ribbon = Ribbon;
        var rotation = space.Rotation * Rotation.FromYaw(particle.Rotation);
        var toWorld = Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateScale(space.SizeOf(particle));
        toWorld.Translation = space.PositionOf(particle);
        var localView = Vector3.Transform(viewDirection, Quaternion.Conjugate(rotation));
        var head = ribbon.Head.Evaluate(particle.Age);
        // A tail beyond the head gives a band without length. Its quads are still written, so the
        // slice is filled.
        var tail = Math.Min(ribbon.Tail.Evaluate(particle.Age), head);
        var color = space.ColorOf(particle);

        var columns = ribbon.ColorsAcross.Length;
        Span<Vertex> previous = stackalloc Vertex[columns], current = stackalloc Vertex[columns];
        // There is one row more than segments, because the first row only supplies the lower
        // corners of the first quads.
        for (var segment = 0; segment <= ribbon.Segments; segment++)
        {
            var fromTail = (float)segment / ribbon.Segments;
            var along = float.Lerp(tail, head, fromTail);
            var (start, across) = CrossSection(along, ribbon.Width * ribbon.Taper.Evaluate(fromTail), localView);
            var (u, rowColor) = ((along * ribbon.Tiling) + particle.Seed, color * ribbon.ColorAlong.Evaluate(fromTail));
            for (var column = 0; column < columns; column++)
            {
                var v = (float)column / (columns - 1);
                var tint = Color.FromVector(rowColor * ribbon.ColorsAcross[column].ToVector());
                current[column] = new Vertex(Vector3.Transform(start + (across * v), toWorld), new Vector2(u, v), tint);
                if (segment == 0 || column == 0) continue;
                vertices[0] = previous[column - 1];
                vertices[1] = current[column - 1];
                vertices[2] = current[column];
                vertices[3] = previous[column];
                vertices = vertices[4..];
            }
            current.CopyTo(previous);
        }
    }

    /// <summary>Returns the point on the first edge, and the vector from there to the second.</summary>
    (Vector3 Start, Vector3 Across) CrossSection(float along, float width, Vector3 viewDirection)
    {
        var path = Ribbon.Path;
        var point = Sample(path, along);
        if (Ribbon.Across.Length > 0) return (point, Sample(Ribbon.Across, along) * width);
        var step = 1f / (path.Length - 1);
        // Sample clamps, so at either end this is the direction of the outermost step alone, and
        // in between it spans both neighbours.
        var tangent = Sample(path, along + step) - Sample(path, along - step);
        var across = Vector3.Cross(tangent, viewDirection).Normalized() * width;
        return (point - (across / 2), across);
    }
}
