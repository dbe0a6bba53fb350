using System.Numerics;

namespace Vorn.Packing;

/// <summary>A joint of a rig. At rest no bone is rotated, so every bone's axes are the figure's.</summary>
/// <param name="Name">As figures and clips write it. A name that ends in R has a mirrored twin that ends in L.</param>
/// <param name="Parent">The index of an earlier bone; -1 for the root.</param>
/// <param name="Position">At rest, in the figure's space.</param>
sealed record Bone(string Name, int Parent, Vector3 Position)
{
    /// <summary>The name of the bone's object in the template, by which the game finds it.</summary>
    public string ObjectName { get; init; } = Name;

    /// <summary>From the joint to the bone's far end, at rest.</summary>
    public Vector3 Span { get; init; }

    /// <summary>Seconds by which the far end trails its pose. Zero for a rigid bone.</summary>
    public float Lag { get; init; }

    /// <summary>The fraction of its parent's tilt that gravity takes back: 0 follows the parent, 1 hangs as at rest.</summary>
    public float Hang { get; init; }

    /// <summary>How strongly a pose's wind moves a bone that lags.</summary>
    public float WindResponse { get; init; } = 1;

    /// <summary>Degrees that lag and wind may turn the bone away from its pose.</summary>
    public float MaxSwing { get; init; } = 65;

    /// <summary>For a panel of the skirt, the horizontal direction away from the body at rest.</summary>
    public Vector3? Outward { get; init; }
}
