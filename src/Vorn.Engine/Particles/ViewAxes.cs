using System.Numerics;

namespace Vorn.Engine;

/// <summary>A camera's axes in world space.</summary>
readonly record struct ViewAxes(Vector3 Right, Vector3 Up, Vector3 Forward)
{
    /// <summary>The view of the canvases.</summary>
    public static ViewAxes Screen => new(Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ);
}
