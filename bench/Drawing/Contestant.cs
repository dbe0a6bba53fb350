using System.Diagnostics;
using System.Globalization;

namespace Vorn.Bench;

/// <summary>Milliseconds that one frame took: the main thread up to the last draw call, and all of it.</summary>
readonly record struct FrameTimes(double Submit, double Whole);

/// <summary>
/// A window of 800 x 480 that shows its first frame as soon as it is made. MonoGame's has this size in its first frame
/// whatever it is told.
/// </summary>
interface IDrawing : IDisposable
{
    /// <summary>Draws one frame of rotated quads of one pixel.</summary>
    FrameTimes DrawQuads(int count);
}

/// <summary>Draws in a process of its own and works when it is told to, so that rounds can alternate.</summary>
sealed class Contestant : IDisposable
{
    /// <summary>The first argument of such a process. The second is its side.</summary>
    public const string Word = "contestant";

    public const string Ours = "vorn", Theirs = "monogame";

    const int Quads = 10_000, FramesOfRound = 60;

    readonly Process process;

    /// <summary>It returns when the first frame is seen.</summary>
    public Contestant(string side, Display display)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [Word, side])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        start.Environment["DISPLAY"] = display.Name;
        process = Process.Start(start)!;
        process.BeginErrorReadLine();
        Read();
    }

    /// <summary>What runs in the contestant's own process: each line that comes in is a task.</summary>
    public static void Serve(string side)
    {
        using IDrawing drawing = side == Ours ? new OurWindow() : new MonoGameWindow();
        Console.WriteLine("0");
        while (Console.ReadLine() is { } task)
        {
            var numbers = (task, drawing) switch
            {
                (nameof(CountDrawCalls), OurWindow ours) => [ours.CountDrawCalls(changes: 1000) / 1000.0],
                (nameof(MeasureGarbage), OurWindow ours) => [ours.MeasureGarbage(frames: 600)],
                _ => DrawRound(drawing),
            };
            Console.WriteLine(string.Join(' ', numbers.Select(static number => number.ToString(CultureInfo.InvariantCulture))));
        }
    }

    public FrameTimes RunRound()
    {
        var times = Do(nameof(RunRound));
        return new FrameTimes(times[0], times[1]);
    }

    /// <summary>For each change of the texture.</summary>
    public double CountDrawCalls() => Do(nameof(CountDrawCalls))[0];

    /// <summary>Bytes that a frame without any change leaves to the garbage collector.</summary>
    public double MeasureGarbage() => Do(nameof(MeasureGarbage))[0];

    public void Dispose()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        process.Dispose();
    }

    static double[] DrawRound(IDrawing drawing)
    {
        var times = Enumerable.Range(0, FramesOfRound).Select(_ => drawing.DrawQuads(Quads)).ToArray();
        return [Race.Median(times.Select(static time => time.Submit)), Race.Median(times.Select(static time => time.Whole))];
    }

    double[] Do(string task)
    {
        process.StandardInput.WriteLine(task);
        return Read();
    }

    double[] Read()
    {
        var answer = process.StandardOutput.ReadLine() ?? throw new InvalidOperationException("A contestant ended too soon.");
        return [.. answer.Split(' ').Select(static number => double.Parse(number, CultureInfo.InvariantCulture))];
    }
}
