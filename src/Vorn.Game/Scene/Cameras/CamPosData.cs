using System.Numerics;

namespace Vorn.Core;

/// <summary>Where a camera mode puts the camera.</summary>
public struct CamPosData(float fieldOfView, Vector3 offset, Vector3 angle)
{
    /// <summary>Vertical, in degrees.</summary>
    public float fieldOfView = fieldOfView;

    /// <summary>Relative to the player, except for <see cref="StaticConfigCam"/>, where it is a world position.</summary>
    public Vector3 offset = offset;

    /// <summary>Euler angles in degrees.</summary>
    public Vector3 angle = angle;

    public static CamPosData NULL => default;
}
