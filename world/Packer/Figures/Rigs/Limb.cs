using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>An arm or leg: two bones and a hand or foot, which inverse kinematics can put at a position.</summary>
/// <param name="Bend">The direction in which the elbow or knee points at rest.</param>
/// <param name="IsLeg">A leg is solved on every frame, so that its foot stays planted; an arm only at the keys.</param>
sealed record Limb(int Upper, int Lower, int End, Vector3 Bend, bool IsLeg)
{
    /// <summary>Returns the rotations of the two bones in the figure's space. The limb straightens if it can't reach.</summary>
    /// <param name="reach">From the shoulder or hip joint to the target.</param>
    /// <param name="pole">The elbow or knee bends towards this direction.</param>
    public (Quaternion Upper, Quaternion Lower) Solve(Rig rig, Vector3 reach, Vector3 pole)
    {
        var (upperSpan, lowerSpan) = (rig.Offset(Lower), rig.Offset(End));
        var axis = reach.Normalized();
        var outward = (pole - (axis * Vector3.Dot(pole, axis))).Normalized();
        var cosine = (upperSpan.LengthSquared() + reach.LengthSquared() - lowerSpan.LengthSquared()) /
            MathF.Max(2 * upperSpan.Length() * reach.Length(), 1e-6f);
        var (sin, cos) = MathF.SinCos(MathF.Acos(Math.Clamp(cosine, -1, 1)));
        var direction = (axis * cos) + (outward * sin);
        var upper = Rotation.Look(direction, (outward * cos) - (axis * sin)) * Quaternion.Inverse(Rotation.Look(upperSpan, Bend));
        return (upper, upper.Pointing(lowerSpan, reach - (direction * upperSpan.Length())));
    }
}
