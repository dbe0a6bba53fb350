using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Tracks a drag on a list or queue. Positive steps scroll toward the end (dragging up or left).</summary>
sealed class Drag
{
    /// <summary>Pixels scrolled per mouse wheel notch. Inertia then adds four times that distance.</summary>
    const float PixelsPerNotch = 24;

    // (0, 0) means that no drag is active.
    Vector2 last;

    public bool IsActive => !last.Near(Vector2.Zero);

    /// <summary>Converts mouse wheel movement to the equivalent drag offset.</summary>
    /// <param name="notches">Positive is up, which scrolls toward the start.</param>
    public static Vector2 FromWheel(float notches, bool isSideways)
    {
        var distance = notches * PixelsPerNotch * UIRoot.ScaleFactorBaseOn720;
        return isSideways ? new Vector2(distance, 0) : new Vector2(0, -distance);
    }

    public void Start(Vector2 pointer) => last = pointer;

    public double Follow(Vector2 pointer, bool isSideways)
    {
        if (!IsActive) return 0;
        var step = pointer - last;
        last = pointer;
        return isSideways ? -step.X : step.Y;
    }

    public void End() => last = Vector2.Zero;
}
