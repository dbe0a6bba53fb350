using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Tells when work has taken as many seconds of real time as it may within one frame.</summary>
readonly struct TimeLimit(float seconds)
{
    readonly Clock clock = App.Current.Clock;
    readonly float end = App.Current.Clock.RealTime + seconds;

    public bool IsOver => clock.RealTime >= end;
}
