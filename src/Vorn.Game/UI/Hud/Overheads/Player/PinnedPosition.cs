using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// The screen position of the local player's name. The camera follows the player, so the head stays on almost the same pixel;
/// pinning the name there keeps it from jittering. The name is pinned again when the head moves away, as in a zoom.
/// </summary>
sealed class PinnedPosition
{
    /// <summary>How far the head may move, in pixels, before the name follows.</summary>
    const float Tolerance = 1;

    Vector2? lastScreenPos;
    ECamType lastCamType = ECamType.Follow;
    bool IsFlyRider;

    // The remaining frames in which the name follows the head exactly, while the camera settles.
    int delayFrame;

    public void Unpin() => lastScreenPos = null;

    /// <summary>Call once per frame.</summary>
    public void Update(ECamType camType, bool isFlying)
    {
        var hasChanged = camType != lastCamType || isFlying != IsFlyRider;
        lastCamType = camType;
        IsFlyRider = isFlying;
        delayFrame = hasChanged ? ConstTable.PlayerNameUpdatePosDelayFrame + 1 : Math.Max(delayFrame - 1, 0);
    }

    public Vector2 Project(Vector3 head)
    {
        var current = HUDUIComp.Project(head);
        if (delayFrame == 0 && lastScreenPos is { } pinned && Vector2.Distance(pinned, current) <= Tolerance) return pinned;
        lastScreenPos = current;
        return current;
    }
}
