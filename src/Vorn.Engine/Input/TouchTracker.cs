using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// Tracks the active touches. A touch has one phase per frame, so a method returns false if its event conflicts with the
/// touch's phase in this frame; the caller must then retry the event in the next frame.
/// </summary>
sealed class TouchTracker
{
    readonly List<Touch> touches = [];

    public ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(touches);

    /// <summary>The position of finger 0, whether pressed or not.</summary>
    public Vector2 MousePosition { get; private set; }

    public void BeginFrame()
    {
        touches.RemoveAll(static touch => touch.IsFinished);
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches)) touch = touch with { Phase = TouchPhase.Stationary };
    }

    public bool Press(int finger, Vector2 position, bool isDoubleClick)
    {
        var index = IndexOf(finger);
        if (index >= 0) return !touches[index].IsFinished;
        touches.Add(new Touch(finger, position, TouchPhase.Began, isDoubleClick));
        UpdateMouse(finger, position);
        return true;
    }

    public bool Move(int finger, Vector2 position) => Change(finger, position, TouchPhase.Moved);

    public bool Release(int finger, Vector2 position) => Change(finger, position, TouchPhase.Ended);

    public bool CancelAll()
    {
        if (touches.Exists(static touch => touch.Phase is TouchPhase.Began or TouchPhase.Moved)) return false;
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches))
        {
            if (!touch.IsFinished) touch = touch with { Phase = TouchPhase.Canceled };
        }
        return true;
    }

    bool Change(int finger, Vector2 position, TouchPhase phase)
    {
        var index = IndexOf(finger);
        if (index >= 0)
        {
            var touch = touches[index];
            if (touch.Phase != TouchPhase.Stationary && touch.Phase != phase) return false;
            if (phase == TouchPhase.Ended || !position.Equals(touch.Position))
            {
                touches[index] = touch with { Position = position, Phase = phase };
            }
        }
        UpdateMouse(finger, position);
        return true;
    }

    void UpdateMouse(int finger, Vector2 position)
    {
        if (finger == 0) MousePosition = position;
    }

    int IndexOf(int finger)
    {
        for (var i = 0; i < touches.Count; i++)
        {
            if (touches[i].Finger == finger) return i;
        }
        return -1;
    }
}
