using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A real-time budget, in seconds, for work done within one frame.</summary>
readonly struct TimeLimit(float seconds)
{
    readonly Clock clock = App.Current.Clock;
    readonly double end = App.Current.Clock.ElapsedInFrame + seconds;

    public bool IsOver => clock.ElapsedInFrame >= end;
}
