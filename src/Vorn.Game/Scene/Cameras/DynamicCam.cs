namespace Vorn.Core;

/// <summary>Stand-in: the mode that frames the player and the locked target leaves the camera where it is.</summary>
public sealed class DynamicCam() : AbstractCam(ECamType.Dynamic);
