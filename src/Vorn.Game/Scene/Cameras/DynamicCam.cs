using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Frames the player and the locked target from above and drifts after them, keeping its bearing.</summary>
public sealed class DynamicCam() : AbstractCam(ECamType.Dynamic)
{
    const float minRatio = 0.5f, ZoomRate = 0.05f;

    /// <summary>Metres: the camera's height above the player, and the least distance between the two that is framed.</summary>
    const float Height = 7, MinSpan = 7;

    /// <summary>The camera's horizontal distance for each metre between player and target.</summary>
    const float DistancePerSpan = 1.6f;

    /// <summary>The fraction of the remaining gap that is closed per second, and the gaps that are closed at once.</summary>
    const float DriftRate = 1.5f, PositionSnap = 0.5f, DirectionSnap = 0.025f;

    /// <summary>How far the drift may leave the player from the middle of the view, as a distance between unit vectors.</summary>
    const float MaxPlayerOffset = 0.07f;

    /// <summary>The zoom, from 0.5 to 1. The framing ignores it.</summary>
    public float Ratio { get; set => field = Math.Clamp(value, minRatio, 1); }

    public override void LateUpdate()
    {
        if (!mainCam.Exists()) return;
        var view = mainCam.Transform;
        if (targetActor is not { } player || (BattleTargetManager.Instance.LockedTarget?.Trans ?? player.Trans) is not { } target)
        {
            view.Position += shakeOffsetPos;
            return;
        }
        view.Position = Drift(view.Position, MoveCamPos(view, player.Pos, target.Position), PositionSnap) + shakeOffsetPos;
        var middle = ((player.Pos + target.Position) / 2) + Vector3.UnitY;
        var toMiddle = (middle - view.Position).Normalized();
        var toPlayer = (player.Pos + Vector3.UnitY - view.Position).Normalized();
        view.Forward = KeepInView(toPlayer, Drift(view.Forward, toMiddle, DirectionSnap), toMiddle);
    }

    public override void DealZoomValue(float delta) => Ratio += delta * ZoomRate;

    private protected override void Restart()
    {
        Ratio = 1;
        if (IsCamPosNull || targetActor is not { } player || !mainCam.Exists()) return;
        mainCam.FieldOfView = camPosData.fieldOfView;
        // Without an offset the camera would jump into the player's feet; it drifts from where it is instead.
        if (!camPosData.offset.Near(Vector3.Zero)) Place(player.Pos);
    }

    /// <summary>Returns the position that the camera drifts toward.</summary>
    static Vector3 MoveCamPos(Transform view, Vector3 focus, Vector3 target)
    {
        var bearing = (view.Position - target).Horizontal();
        var range = MathF.Max(bearing.Length(), (view.Position - focus).Horizontal().Length());
        // Straight above the target there is no bearing, so the camera backs away along its heading.
        if (bearing.Near(Vector3.Zero))
        {
            bearing = Vector3.Transform(-Vector3.UnitZ, Rotation.FromYaw(view.Euler.Y));
            range = 1;
        }
        var distance = MathF.Max(Vector3.Distance(focus, target), MinSpan) * DistancePerSpan;
        return (target + (bearing * distance / range)) with { Y = focus.Y + Height };
    }

    /// <summary>
    /// Turns the view back to a player who outruns it, which would end under the buttons. The player may be further from the
    /// middle only where the goal of the drift leaves them there.
    /// </summary>
    static Vector3 KeepInView(Vector3 toPlayer, Vector3 forward, Vector3 goal)
    {
        var limit = MathF.Max(Vector3.Distance(goal, toPlayer), MaxPlayerOffset);
        var offset = forward - toPlayer;
        return offset.Length() > limit ? toPlayer + (offset.Normalized() * limit) : forward;
    }

    static Vector3 Drift(Vector3 from, Vector3 to, float snap) =>
        Vector3.Distance(from, to) > snap ? Vector3.Lerp(from, to, MathF.Min(App.Current.Clock.Delta * DriftRate, 1)) : to;
}
