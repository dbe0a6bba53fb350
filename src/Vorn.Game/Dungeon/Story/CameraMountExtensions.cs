using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

static class CameraMountExtensions
{
    /// <summary>Makes the camera look from a story node or a marker, and move with it.</summary>
    public static void AttachTo(this Camera camera, Transform mount, float fieldOfView)
    {
        camera.FieldOfView = fieldOfView;
        camera.Transform.SetParent(mount);
        camera.Transform.LocalPosition = Vector3.Zero;
        camera.Transform.LocalRotation = Quaternion.Identity;
    }
}
