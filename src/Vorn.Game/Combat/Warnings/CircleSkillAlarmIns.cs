namespace Vorn.Core;

/// <summary>A ring around the caster, or a disc if the inner distance is 0.</summary>
public sealed class CircleSkillAlarmIns(ShowAlarmRequest shape) : SkillAlarmIns(shape)
{
    /// <summary>The angle of a segment in degrees, and the number of segments.</summary>
    const int miniDegree = 5, size = 360 / miniDegree;

    public override void CreateVector3() => points = RayStrip.Points(size, 0, miniDegree, miniDis, maxDis);

    public override void CreateVectorIndex() => indexs = RayStrip.Triangles(size, size);

    public override void CreateUV() => uvs = RayStrip.Uvs(points.Length);
}
