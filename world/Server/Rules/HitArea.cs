using System.Numerics;

namespace Vorn.Server;

enum HitShape
{
    Circle = 1,
    Fan = 2,
    Rectangle = 3,
}

/// <summary>The ground that a strike covers, by the same geometry as the client's hit simulation.</summary>
/// <param name="Width">A rectangle's width in metres, or a fan's angle in degrees.</param>
/// <param name="Offset">On the world axes. It moves a rectangle and a fan's apex, but not the centre of the reach.</param>
sealed record HitArea(HitShape Shape, float Near, float Far, float Width, Vector3 Offset = default)
{
    /// <param name="facing">A horizontal unit vector.</param>
    /// <param name="padding">Extends the area by this many metres; a fan's angle stays the same.</param>
    public bool Contains(Vector3 caster, Vector3 facing, Vector3 point, float padding)
    {
        var way = (point - caster - Offset).Horizontal();
        var (forward, side) = (Vector3.Dot(way, facing), MathF.Abs(Vector3.Cross(way, facing).Y));
        var isInReach = caster.DistanceTo(point) <= ((Far - Near) / 2) + padding;
        return Shape switch
        {
            HitShape.Circle => isInReach,
            HitShape.Fan => isInReach && (way.Length() == 0 || float.RadiansToDegrees(MathF.Atan2(side, forward)) < Width / 2),
            HitShape.Rectangle => forward >= Near - padding && forward <= Far + padding && side <= (Width / 2) + padding,
            _ => false,
        };
    }
}
