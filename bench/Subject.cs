using System.Diagnostics;

namespace Vorn.Bench;

enum SubjectKind
{
    /// <summary>Compares us with another library. Background GC is disabled because it would add to the CPU time.</summary>
    Race,

    /// <summary>Measures absolute times with the memory settings of ./play. Reliable only on an idle machine.</summary>
    FrameTime,
}

/// <summary>A group of benchmarks that runs in its own process, starting with a cold JIT and an empty heap.</summary>
sealed record Subject(string Name, SubjectKind Kind, Func<IEnumerable<Result>> Run)
{
    /// <summary>The first argument of the child process; the second is the subject's name.</summary>
    public const string ChildFlag = "--subject";

    public bool NeedsDisplay { get; init; }

    /// <returns>False if a result exceeded its limit or the process crashed.</returns>
    public bool RunInChildProcess()
    {
        using var display = NeedsDisplay ? new Display() : null;
        var start = new ProcessStartInfo(Environment.ProcessPath!, [ChildFlag, Name]);
        if (display != null) start.Environment["DISPLAY"] = display.Name;
        if (Kind == SubjectKind.Race) start.Environment["DOTNET_gcConcurrent"] = "0";
        else AddPlaySettings(start.Environment);
        using var process = Process.Start(start)!;
        process.WaitForExit();
        return process.ExitCode == 0;
    }

    static void AddPlaySettings(IDictionary<string, string?> environment)
    {
        environment["DOTNET_GCgen0size"] = "0x4000000";
        environment["MALLOC_TRIM_THRESHOLD_"] = "268435456";
        environment["MALLOC_MMAP_THRESHOLD_"] = "4194304";
    }

    /// <returns>False if a result exceeded its limit.</returns>
    public bool RunAndPrint()
    {
        var passed = true;
        foreach (var result in Run())
        {
            Console.WriteLine(result);
            passed &= !result.ExceedsLimit;
        }
        return passed;
    }
}
