using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A straight line on the ground with a front side. Heights are ignored.</summary>
/// <param name="facing">Points to the front side; of any length.</param>
readonly struct GroundLine(Vector3 center, Vector2 facing)
{
    /// <summary>Horizontal, of length 1.</summary>
    public Vector3 Normal { get; } = facing.AtHeight(0).Normalized();

    /// <summary>Positive on the front side.</summary>
    public float SignedDistance(Vector3 point) => Vector3.Dot(point - center, Normal);

    public float SquaredDistanceToCenter(Vector3 point) => (point - center).Horizontal().LengthSquared();
}
