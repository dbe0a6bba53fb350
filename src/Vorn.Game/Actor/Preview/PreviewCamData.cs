using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>How a preview camera looks at an entity.</summary>
public record struct PreviewCamData
{
    /// <summary>The camera's position relative to the model.</summary>
    public Vector3 offsetPos;

    /// <summary>Euler angles in degrees.</summary>
    public Vector3 dir;

    public float camFOV;

    public readonly bool Equals(PreviewCamData other) =>
        offsetPos.Near(other.offsetPos) && dir.Near(other.dir) && camFOV == other.camFOV;

    // The vectors are left out: nearly equal ones compare equal but would hash differently.
    public override readonly int GetHashCode() => camFOV.GetHashCode();
}
