using System.Numerics;

namespace Vorn.Engine;

public enum TouchPhase
{
    Began,
    Moved,

    /// <summary>Held still.</summary>
    Stationary,
    Ended,

    /// <summary>Ended by the system, as when the window loses the focus.</summary>
    Canceled,
}

/// <summary>What one finger does in this frame.</summary>
/// <param name="Finger">0 is the mouse's left button or the first finger.</param>
/// <param name="Place">In pixels of the picture, from its lower left corner.</param>
public readonly record struct Touch(int Finger, Vector2 Place, TouchPhase Phase)
{
    public bool Over => Phase is TouchPhase.Ended or TouchPhase.Canceled;
}
