using System.Numerics;

namespace Vorn.Engine;

public enum TouchPhase
{
    Began,
    Moved,

    Stationary,
    Ended,

    /// <summary>Ended by the system, for example when the window loses focus.</summary>
    Canceled,
}

/// <summary>The state of one finger in this frame.</summary>
/// <param name="Finger">0 is the left mouse button or the first finger.</param>
/// <param name="Position">In screen pixels, with the origin at the lower left.</param>
/// <param name="IsDoubleClick">The touch began with the second press of a double click.</param>
public readonly record struct Touch(int Finger, Vector2 Position, TouchPhase Phase, bool IsDoubleClick = false)
{
    public bool IsFinished => Phase is TouchPhase.Ended or TouchPhase.Canceled;
}
