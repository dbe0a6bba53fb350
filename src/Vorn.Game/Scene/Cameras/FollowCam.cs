using System.Numerics;

namespace Vorn.Core;

/// <summary>Follows the player on foot.</summary>
public sealed class FollowCam() : AbstractFollowCam(ECamType.Follow)
{
    const float LookHeight = 1.5f, FixedCameraMapShift = 9;

    private protected override Vector3 LookOffset =>
        new(LevelManager.Instance.CurrentDupID == CameraDealer.FixedCameraDupId ? FixedCameraMapShift : 0, LookHeight, 0);

    /// <summary>Narrows gradually, as after dismounting, but widens at once.</summary>
    private protected override float NextFieldOfView(float current) =>
        current > MapFieldOfView ? current - FieldOfViewStep : MapFieldOfView;
}
