using System.Diagnostics;
using System.Globalization;

namespace Vorn.Bench;

/// <summary>Milliseconds per frame: on the main thread up to the last draw call, and in total.</summary>
readonly record struct FrameTimes(double Submit, double Total);

/// <summary>
/// An 800 x 480 window that presents its first frame in the constructor. MonoGame always uses this size for the first frame.
/// </summary>
interface IBenchWindow : IDisposable
{
    /// <summary>Draws one frame of rotated one-pixel quads.</summary>
    FrameTimes DrawQuads(int count);

    /// <summary>Animates and draws one frame of the <see cref="Crowd"/>. A window draws either quads or figures.</summary>
    FrameTimes DrawFigures();
}

/// <summary>Runs one renderer in a child process that draws only on command, so that rounds can alternate.</summary>
sealed class RendererProcess : IDisposable
{
    /// <summary>The first argument of the child process; the second is the renderer's name.</summary>
    public const string ChildFlag = "--renderer";

    public const string Ours = "vorn", Theirs = "monogame";

    const int Quads = 10_000, FramesPerRound = 60, FigureFramesPerRound = 10;

    readonly Process process;

    /// <summary>Blocks until the first frame is presented.</summary>
    /// <param name="stubDriver">Makes Mesa accept all calls and draw nothing. Other drivers ignore this.</param>
    public RendererProcess(string renderer, bool stubDriver = false)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [ChildFlag, renderer])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        // llvmpipe allocates for each draw. With an unlucky heap layout, glibc returns that memory to the system every time,
        // which made MonoGame's frames seven times slower in some runs.
        start.Environment["MALLOC_TRIM_THRESHOLD_"] = start.Environment["MALLOC_MMAP_THRESHOLD_"] = $"{32 << 20}";
        if (stubDriver) start.Environment["GALLIUM_NOOP"] = "1";
        process = Process.Start(start)!;
        process.BeginErrorReadLine();
        Read();
    }

    /// <summary>The child process's main loop: reads one command per line and writes one line of numbers.</summary>
    public static void Serve(string renderer)
    {
        using IBenchWindow window = renderer == Ours ? new VornWindow() : new MonoGameWindow();
        Console.WriteLine("0");
        while (Console.ReadLine() is { } command)
        {
            var numbers = (command, window) switch
            {
                (nameof(CountDrawCalls), VornWindow ours) => [ours.CountDrawCalls(changes: 1000) / 1000.0],
                (nameof(MeasureAllocation), VornWindow ours) => [ours.MeasureAllocation(frames: 600)],
                (nameof(RunFigureRound), _) => DrawRound(window.DrawFigures, FigureFramesPerRound),
                _ => DrawRound(() => window.DrawQuads(Quads), FramesPerRound),
            };
            Console.WriteLine(string.Join(' ', numbers.Select(static number => number.ToString(CultureInfo.InvariantCulture))));
        }
    }

    public FrameTimes RunRound() => TimeRound(nameof(RunRound));

    public FrameTimes RunFigureRound() => TimeRound(nameof(RunFigureRound));

    /// <summary>Returns the draw calls per texture change.</summary>
    public double CountDrawCalls() => Send(nameof(CountDrawCalls))[0];

    /// <summary>Returns the bytes allocated per idle frame.</summary>
    public double MeasureAllocation() => Send(nameof(MeasureAllocation))[0];

    public void Dispose()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        process.Dispose();
    }

    static double[] DrawRound(Func<FrameTimes> drawFrame, int frames)
    {
        var times = Enumerable.Range(0, frames).Select(_ => drawFrame()).ToArray();
        return [Race.Median(times.Select(static time => time.Submit)), Race.Median(times.Select(static time => time.Total))];
    }

    FrameTimes TimeRound(string command)
    {
        var times = Send(command);
        return new FrameTimes(times[0], times[1]);
    }

    double[] Send(string command)
    {
        process.StandardInput.WriteLine(command);
        return Read();
    }

    double[] Read()
    {
        var line = process.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The renderer exited early.");
        return [.. line.Split(' ').Select(static number => double.Parse(number, CultureInfo.InvariantCulture))];
    }
}
