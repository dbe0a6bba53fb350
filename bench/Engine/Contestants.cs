using System.Diagnostics;
using System.Globalization;

namespace Vorn.Bench;

/// <summary>Milliseconds that one frame took: the main thread up to the last draw call, and all of it.</summary>
readonly record struct FrameTimes(double Submit, double Whole);

/// <summary>A window of 720 x 1280 that shows its first frame as soon as it is made.</summary>
interface IContestant : IDisposable
{
    /// <summary>Draws one frame of rotated quads of one pixel.</summary>
    FrameTimes DrawQuads(int count);
}

/// <summary>Each contestant runs in a process of its own and works when it is told to, so that rounds can alternate.</summary>
sealed class Contestants : IDisposable
{
    public const string Ours = "vorn", Theirs = "monogame", Quads = "quads", FirstFrame = "first";

    const int Count = 10_000, FramesOfRound = 60;

    readonly Process process;

    public Contestants(string side, string task)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [side, task])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        process = Process.Start(start)!;
        process.BeginErrorReadLine();
        process.StandardOutput.ReadLine();
    }

    /// <summary>What runs in the contestant's own process.</summary>
    public static void Serve(IContestant contestant, string task)
    {
        Console.WriteLine("shown");
        while (task == Quads && Console.ReadLine() != null)
        {
            var times = Enumerable.Range(0, FramesOfRound).Select(_ => contestant.DrawQuads(Count)).ToArray();
            Console.WriteLine(string.Create(
                CultureInfo.InvariantCulture, $"{Median(times.Select(t => t.Submit))} {Median(times.Select(t => t.Whole))}"));
        }
    }

    public static double Median(IEnumerable<double> values)
    {
        var sorted = values.Order().ToArray();
        return sorted[sorted.Length / 2];
    }

    public FrameTimes RunRound()
    {
        process.StandardInput.WriteLine();
        var answer = process.StandardOutput.ReadLine() ?? throw new InvalidOperationException("A contestant ended too soon.");
        var times = answer.Split(' ').Select(part => double.Parse(part, CultureInfo.InvariantCulture)).ToArray();
        return new FrameTimes(times[0], times[1]);
    }

    public void Dispose()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        process.Dispose();
    }
}
