using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// The shape of a band that runs along a path during a particle's life, like a brush or the trail of a blade. It is immutable,
/// so all copies of a template share it. Lengths are multiplied by the particle's size.
/// </summary>
public sealed record Ribbon
{
    /// <summary>At least two points, relative to the particle, which the band passes at even steps.</summary>
    public Vector3[] Path { get; init; } = [Vector3.Zero, Vector3.UnitZ];

    /// <summary>
    /// For each point of the path, the unit vector from the band's first edge, which is on the path, to its second. If empty,
    /// the band is centred on the path and faces the camera.
    /// </summary>
    public Vector3[] Across { get; init; } = [];

    public float Width { get; init; } = 1;

    /// <summary>The number of quads from tail to head.</summary>
    public int Segments { get; init; } = 32;

    /// <summary>Where the band ends on the path, 0 to 1, over the particle's life.</summary>
    public AnimationCurve Head { get; init; } = new(new Keyframe(0, 1));

    /// <summary>Where the band begins on the path, 0 to 1, over the particle's life.</summary>
    public AnimationCurve Tail { get; init; } = new(new Keyframe(0, 0));

    /// <summary>Multiplies the width, from the tail (0) to the head (1).</summary>
    public AnimationCurve Taper { get; init; } = new(new Keyframe(0, 1));

    /// <summary>Multiplies the particle's colour, from the tail (0) to the head (1).</summary>
    public Gradient ColorAlong { get; init; } = new();

    /// <summary>Multiply the particle's colour; at least two, evenly spaced from the first edge to the second.</summary>
    public Color[] ColorsAcross { get; init; } = [Color.White, Color.White];

    /// <summary>
    /// How much u grows over the whole path, so the texture stays in place while the band moves. Each particle adds a random
    /// offset. The coordinate v runs from 0 at the first edge to 1 at the second.
    /// </summary>
    public float Tiling { get; init; } = 1;
}
