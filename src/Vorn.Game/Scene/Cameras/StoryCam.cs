using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The mode while a story's camera node carries the camera.</summary>
public sealed class StoryCam() : AbstractCam(ECamType.Story)
{
    /// <summary>The node owns the camera's parent, so the camera is not detached.</summary>
    public override void StartState(Camera? cam) { }
}
