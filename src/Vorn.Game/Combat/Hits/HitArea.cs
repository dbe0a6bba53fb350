using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The area that a skill effect covers on the ground plane, for one position and facing of its caster.</summary>
readonly struct HitArea(SkillEffectEContAfterOp row, Vector3 casterPos, Vector3 faceDir)
{
    readonly Vector3 caster = casterPos.Horizontal(), forward = faceDir.Horizontal().Normalized();

    public bool HasShape => row.Shape is ESkillRangeType.Circle or ESkillRangeType.Fan or ESkillRangeType.Square;

    /// <summary>The row's offset is along the world's axes; it doesn't turn with the caster.</summary>
    public Vector3 Center => caster + row.offset.Horizontal();

    /// <summary>Returns whether the area reaches an actor of the given radius.</summary>
    public bool Touches(Vector3 position, float radius)
    {
        var target = position.Horizontal();
        var fromCenter = target - Center;
        if (row.Shape == ESkillRangeType.Square)
        {
            var (ahead, aside) = (Vector3.Dot(fromCenter, forward), Vector3.Cross(forward, fromCenter).Y);
            return ahead >= row.minDis - radius && ahead <= row.maxDis + radius && Math.Abs(aside) <= (row.width / 2) + radius;
        }
        // For round shapes the two distances span the diameter, and the reach is measured from the caster, not from the centre.
        if (Vector3.Distance(caster, target) > ((row.maxDis - row.minDis) / 2) + radius) return false;
        return row.Shape == ESkillRangeType.Circle || forward.AngleTo(fromCenter) < row.width / 2;
    }
}
