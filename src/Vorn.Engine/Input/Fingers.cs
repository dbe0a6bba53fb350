using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// The fingers on the screen. Each shows one phase a frame, so an event answers false when its finger shows another one in
/// this frame already: it has to come again with the next.
/// </summary>
sealed class Fingers
{
    readonly List<Touch> touches = [];

    public ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(touches);

    /// <summary>Where finger 0 is, pressed or not.</summary>
    public Vector2 MousePlace { get; private set; }

    public void BeginFrame()
    {
        touches.RemoveAll(static touch => touch.Over);
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches)) touch = touch with { Phase = TouchPhase.Stationary };
    }

    public bool Press(int finger, Vector2 place)
    {
        var known = IndexOf(finger);
        if (known >= 0) return !touches[known].Over;
        touches.Add(new Touch(finger, place, TouchPhase.Began));
        Follow(finger, place);
        return true;
    }

    public bool Move(int finger, Vector2 place) => Change(finger, place, TouchPhase.Moved);

    public bool Release(int finger, Vector2 place) => Change(finger, place, TouchPhase.Ended);

    public bool CancelAll()
    {
        if (touches.Exists(static touch => touch.Phase is TouchPhase.Began or TouchPhase.Moved)) return false;
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches))
        {
            if (!touch.Over) touch = touch with { Phase = TouchPhase.Canceled };
        }
        return true;
    }

    bool Change(int finger, Vector2 place, TouchPhase phase)
    {
        var known = IndexOf(finger);
        if (known >= 0)
        {
            var touch = touches[known];
            if (touch.Phase != TouchPhase.Stationary && touch.Phase != phase) return false;
            if (phase == TouchPhase.Ended || !place.Equals(touch.Place)) touches[known] = new Touch(finger, place, phase);
        }
        Follow(finger, place);
        return true;
    }

    void Follow(int finger, Vector2 place)
    {
        if (finger == 0) MousePlace = place;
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
