using System.Numerics;

namespace Vorn.Engine;

/// <summary>What the finger does in this frame with the control that it came down on.</summary>
/// <param name="Place">Where it is, in pixels of the control's own space.</param>
/// <param name="Step">How far it has moved since the last frame.</param>
readonly record struct Press(Vector2 Place, Vector2 Step)
{
    public bool Began { get; init; }
    public bool Held { get; init; }

    /// <summary>It goes up over the control.</summary>
    public bool Tapped { get; init; }

    /// <summary>It has moved further than a finger does that taps.</summary>
    public bool Dragged { get; init; }
}

/// <summary>
/// The one finger that works the GUI. It belongs to the control that it comes down on, the topmost one in the picture that
/// the person saw, until it goes up.
/// </summary>
sealed class GuiFinger(App app)
{
    /// <summary>In pixels.</summary>
    const float TapRange = 12;

    readonly record struct Target(ulong Control, int Depth, Rect Area, Matrix3x2 ToControl);

    List<Target> shown = [], drawn = [];
    ulong owner;
    Touch touch;
    Vector2 start, last;
    bool dragged;

    /// <summary>Fingers came down in this frame; the last one on this control, 0 for none.</summary>
    public ulong? Landed { get; private set; }

    /// <summary>Takes the frame's touches.</summary>
    public void BeginFrame()
    {
        Landed = null;
        last = touch.Place;
        var there = false;
        foreach (var current in app.Input.Touches)
        {
            if (current.Phase == TouchPhase.Began)
            {
                Landed = Find(current.Place);
                if (owner != 0 || Landed == 0) continue;
                owner = Landed.Value;
                start = last = current.Place;
                dragged = false;
            }
            else if (current.Finger != touch.Finger)
            {
                continue;
            }
            touch = current;
            there = true;
        }
        dragged |= Vector2.Distance(touch.Place, start) > TapRange;
        if (!there || touch.Phase == TouchPhase.Canceled) owner = 0;
    }

    /// <summary>The topmost control at a place of the screen, 0 for none.</summary>
    public ulong Find(Vector2 place)
    {
        var found = default(Target);
        foreach (var target in shown)
        {
            if (found.Control != 0 && target.Depth > found.Depth) continue;
            if (target.Area.Contains(Turned(place, target.ToControl))) found = target;
        }
        return found.Control;
    }

    /// <summary>Puts a control into the picture that is being drawn, and tells what the finger does with it.</summary>
    public Press Touch(ulong control, int depth, Rect area, Matrix3x2 turn)
    {
        Matrix3x2.Invert(turn, out var toControl);
        drawn.Add(new Target(control, depth, area, toControl));
        if (control != owner) return default;
        var place = Turned(touch.Place, toControl);
        var up = touch.Phase == TouchPhase.Ended;
        return new Press(place, place - Turned(last, toControl))
        {
            Began = touch.Phase == TouchPhase.Began,
            Held = !up,
            Tapped = up && area.Contains(place),
            Dragged = dragged,
        };
    }

    /// <summary>From now on, the controls of the finished picture are what fingers meet.</summary>
    public void EndDrawing()
    {
        (shown, drawn) = (drawn, shown);
        drawn.Clear();
        if (touch.Over) owner = 0;
    }

    /// <summary>A place of the screen as a control sees it that was drawn turned.</summary>
    Vector2 Turned(Vector2 place, Matrix3x2 toControl) =>
        Vector2.Transform(new Vector2(place.X, app.Screen.Height - place.Y), toControl);
}
