using System.Numerics;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>Recognises the second press of a double click. SDL's own click count ignores fingers.</summary>
sealed class DoubleClickDetector(TimeProvider time)
{
    /// <summary>In points.</summary>
    const float MaxDistance = 32;

    static readonly TimeSpan MaxInterval = TimeSpan.FromSeconds(0.5);

    long previousPoll, currentPoll;
    (long Time, Vector2 Position)? lastPress;

    /// <summary>Call this before each poll of the window's events.</summary>
    public void BeginPoll()
    {
        previousPoll = currentPoll;
        currentPoll = time.GetTimestamp();
    }

    /// <param name="position">In points.</param>
    public bool IsDoubleClick(Vector2 position)
    {
        // On X11, an event has the time at which it was polled. It may have happened at any time since the previous poll, so
        // measure up to there: a long frame must not separate the two clicks.
        var isDoubleClick = lastPress is { } last
            && time.GetElapsedTime(last.Time, previousPoll) <= MaxInterval
            && Vector2.Distance(last.Position, position) <= MaxDistance;
        lastPress = (currentPoll, position);
        return isDoubleClick;
    }
}
