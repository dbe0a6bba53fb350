namespace Vorn.Core;

/// <summary>The mode while no map is shown: the camera is detached and left alone.</summary>
public sealed class DisableCam() : AbstractCam(ECamType.None);
