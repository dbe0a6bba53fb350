using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Spins a scene object about one of its own axes.</summary>
public sealed class RotateGoInScene : Component
{
    /// <summary>Degrees per second.</summary>
    [Saved] public float speed { get; set; }

    /// <summary>0, 1 or 2 for x, y or z; any other value stands still.</summary>
    [Saved] public int axis { get; set; }

    protected override void OnUpdate()
    {
        if (axis is >= 0 and <= 2) Transform.Rotate(Vector3.Zero.WithElement(axis, 1), speed * App.Clock.Delta);
    }
}
