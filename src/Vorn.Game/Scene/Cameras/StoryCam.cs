using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The mode while a story's camera node carries the camera.</summary>
public sealed class StoryCam() : AbstractCam(ECamType.Story)
{
    Camera? carried;
    Vector3 position;
    Quaternion rotation;
    float fieldOfView;

    /// <summary>The node owns the camera's parent, so the camera is not detached.</summary>
    public override void StartState(Camera? cam)
    {
        carried = cam;
        if (cam == null) return;
        position = cam.Transform.Position;
        rotation = cam.Transform.Rotation;
        fieldOfView = cam.FieldOfView;
    }

    /// <summary>Puts the camera back where the story took it: the dynamic mode continues from its current position.</summary>
    public override void EndState()
    {
        if (!carried.Exists()) return;
        carried.Transform.SetParent(null);
        carried.Transform.Position = position;
        carried.Transform.Rotation = rotation;
        carried.FieldOfView = fieldOfView;
    }
}
