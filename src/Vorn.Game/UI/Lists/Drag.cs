using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The finger that drags a list or queue. Steps count towards the end: upwards, or to the left.</summary>
sealed class Drag
{
    /// <summary>By how much a notch of the mouse's wheel pushes. What is pushed coasts four times as far again.</summary>
    const float WheelPush = 24;

    // The screen's very corner counts as no finger.
    Vector2 last;

    public bool IsOn => !last.Near(Vector2.Zero);

    /// <summary>What a finger would do in place of the wheel.</summary>
    /// <param name="notches">Upwards positive, which is towards the beginning.</param>
    public static Vector2 OfWheel(float notches, bool isSideways)
    {
        var push = notches * WheelPush * UIRoot.ScaleFactorBaseOn720;
        return isSideways ? new Vector2(push, 0) : new Vector2(0, -push);
    }

    public void Start(Vector2 finger) => last = finger;

    public double Follow(Vector2 finger, bool isSideways)
    {
        if (!IsOn) return 0;
        var step = finger - last;
        last = finger;
        return isSideways ? -step.X : step.Y;
    }

    public void End() => last = Vector2.Zero;
}
