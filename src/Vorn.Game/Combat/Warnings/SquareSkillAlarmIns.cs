/*
 * Builds a four-corner mesh whose triangles and texture coordinates rely on the corner order of
 * CreateVector3: far left, near left, near right, far right.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>A rectangle in front of the caster.</summary>
public sealed class SquareSkillAlarmIns(ShowAlarmRequest shape) : SkillAlarmIns(shape)
{
    public override void CreateVector3()
    {
        var side = width / 2;
        points = [new(-side, 0, maxDis), new(-side, 0, miniDis), new(side, 0, miniDis), new(side, 0, maxDis)];
    }

    public override void CreateVectorIndex() => indexs = [0, 2, 1, 3, 2, 0];

    public override void CreateUV() => uvs = [Vector2.UnitY, Vector2.Zero, Vector2.Zero, Vector2.UnitY];

    /// <summary>
    /// With width 4, a left corner at x = -2 gives (0, 4).
    /// </summary>
    private protected override Vector2? InsideSides(Vector3 point) => new Vector2((width / 2) + point.X, (width / 2) - point.X);
}
