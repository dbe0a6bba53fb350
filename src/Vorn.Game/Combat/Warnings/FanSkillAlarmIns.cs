using System.Numerics;

namespace Vorn.Core;

/// <summary>A sector that opens evenly to both sides of the caster's facing. One narrower than a segment shows nothing.</summary>
public sealed class FanSkillAlarmIns(ShowAlarmRequest shape) : SkillAlarmIns(shape)
{
    /// <summary>The smallest angle of a segment, in degrees.</summary>
    const int miniDegree = 5;

    readonly int size = Math.Max(0, (int)(shape.width / miniDegree));

    public override void CreateVector3() =>
        points = size > 0 ? RayStrip.Points(size + 1, 90 - (width / 2), width / size, miniDis, maxDis) : [];

    public override void CreateVectorIndex() => indexs = RayStrip.Triangles(size, size + 1);

    public override void CreateUV() => uvs = RayStrip.Uvs(points.Length);

    private protected override Vector2? InsideSides(Vector3 point)
    {
        // In a wider fan, each side's line would run on through the shape.
        if (width > 180) return null;
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(width / 2));
        return new Vector2((point.Z * sin) + (point.X * cos), (point.Z * sin) - (point.X * cos));
    }
}
