using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Placed once at a configured world position. Shakes never move it.</summary>
public sealed class StaticConfigCam() : AbstractCam(ECamType.StaticConfig)
{
    private protected override void Restart() => Place(Vector3.Zero)?.FieldOfView = camPosData.fieldOfView;
}
