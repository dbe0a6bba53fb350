using System.Numerics;

namespace Vorn.Engine;

/// <summary>This frame's state of the touch that a control has captured.</summary>
/// <param name="Position">In pixels, in the control's own space.</param>
/// <param name="Delta">Movement since the last frame.</param>
readonly record struct Press(Vector2 Position, Vector2 Delta)
{
    public bool Began { get; init; }
    public bool Held { get; init; }

    /// <summary>The touch was released over the control.</summary>
    public bool Tapped { get; init; }

    /// <summary>The touch has moved too far to be a tap.</summary>
    public bool Dragged { get; init; }
}

/// <summary>
/// Tracks the single touch that operates the GUI. The topmost control under it in the last drawn frame captures it until
/// it is released.
/// </summary>
sealed class GuiPointer(App app)
{
    /// <summary>In pixels.</summary>
    const float TapRange = 12;

    readonly record struct Target(ulong Control, int Depth, Rect Area, Matrix3x2 ToControl);

    List<Target> hitTargets = [], drawn = [];
    ulong owner;
    Touch touch;
    Vector2 start, last;
    bool dragged;

    /// <summary>The control hit by this frame's last new touch: 0 if it hit none, null if no touch began.</summary>
    public ulong? PressedControl { get; private set; }

    public void BeginFrame()
    {
        PressedControl = null;
        last = touch.Position;
        var stillTouching = false;
        foreach (var current in app.Input.Touches)
        {
            if (current.Phase == TouchPhase.Began)
            {
                PressedControl = Find(current.Position);
                if (owner != 0 || PressedControl == 0) continue;
                owner = PressedControl.Value;
                start = last = current.Position;
                dragged = false;
            }
            else if (current.Finger != touch.Finger)
            {
                continue;
            }
            touch = current;
            stillTouching = true;
        }
        dragged |= Vector2.Distance(touch.Position, start) > TapRange;
        if (!stillTouching || touch.Phase == TouchPhase.Canceled) owner = 0;
    }

    /// <summary>Returns the topmost control at a screen position, or 0.</summary>
    public ulong Find(Vector2 position)
    {
        var found = default(Target);
        foreach (var target in hitTargets)
        {
            if (found.Control != 0 && target.Depth > found.Depth) continue;
            if (target.Area.Contains(ToControlSpace(position, target.ToControl))) found = target;
        }
        return found.Control;
    }

    /// <summary>Registers a control for the next frame's hit tests and returns its press state.</summary>
    public Press Touch(ulong control, int depth, Rect area, Matrix3x2 transform)
    {
        Matrix3x2.Invert(transform, out var toControl);
        drawn.Add(new Target(control, depth, area, toControl));
        if (control != owner) return default;
        var position = ToControlSpace(touch.Position, toControl);
        var released = touch.Phase == TouchPhase.Ended;
        return new Press(position, position - ToControlSpace(last, toControl))
        {
            Began = touch.Phase == TouchPhase.Began,
            Held = !released,
            Tapped = released && area.Contains(position),
            Dragged = dragged,
        };
    }

    /// <summary>Makes the controls just drawn the targets of hit tests.</summary>
    public void EndDrawing()
    {
        (hitTargets, drawn) = (drawn, hitTargets);
        drawn.Clear();
        if (touch.IsFinished) owner = 0;
    }

    /// <summary>Converts a screen position to the space of a possibly rotated control.</summary>
    Vector2 ToControlSpace(Vector2 position, Matrix3x2 toControl) =>
        Vector2.Transform(new Vector2(position.X, app.Screen.Height - position.Y), toControl);
}
