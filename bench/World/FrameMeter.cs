using System.Diagnostics;
using Vorn.World.Tests;

namespace Vorn.Bench;

/// <summary>Records the duration and the garbage of a client's frames, without the server's share of a step.</summary>
sealed class FrameMeter
{
    readonly List<double> milliseconds = [];
    readonly List<double> bytes = [];

    FrameMeter() { }

    public double Median => Race.Median(milliseconds);

    public double Worst => milliseconds.Max();

    public double Total => milliseconds.Sum();

    public int Frames => milliseconds.Count;

    /// <summary>
    /// The garbage that every frame makes: the lower quartile. Frames that handle a message or start something allocate by
    /// design, and in a busy fight those are more than half.
    /// </summary>
    public double SteadyBytes => bytes.Order().ElementAt(bytes.Count / 4);

    public string Garbage =>
        $"{bytes.Count(static count => count > 0)} of {bytes.Count} frames allocate, {bytes.Average():N0} B on average";

    /// <summary>Measures the frames that the client runs during the action.</summary>
    public static FrameMeter During(GameClient client, Action play)
    {
        var (meter, runFrame) = (new FrameMeter(), client.RunFrame);
        client.RunFrame = () => meter.Measure(runFrame);
        play();
        client.RunFrame = runFrame;
        return meter;
    }

    void Measure(Action frame)
    {
        var (allocated, start) = (GC.GetAllocatedBytesForCurrentThread(), Stopwatch.GetTimestamp());
        frame();
        var elapsed = Stopwatch.GetElapsedTime(start);
        bytes.Add(GC.GetAllocatedBytesForCurrentThread() - allocated);
        milliseconds.Add(elapsed.TotalMilliseconds);
    }
}
