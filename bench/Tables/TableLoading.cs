using System.Diagnostics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>Frame times while all start-up tables load, as on a player's first start.</summary>
static class TableLoading
{
    const int Rows = 10_000, FrameLimitMs = 100;

    public static IEnumerable<Result> Run()
    {
        var package = new LargeTables();
        // A pass with empty tables discovers which tables exist and leaves the row readers cold.
        Load(package);
        package.Rows = Rows;
        package.Regenerate();
        GC.Collect();
        var frames = Load(package);

        yield return new Result(
            $"load {package.Count} tables of {Rows:N0} rows, ms", Math.Round(frames.Sum()),
            Details: $"{package.Length / 1e6:N0} MB in {frames.Count} frames");
        yield return new Result("  longest frame, ms", frames.Max(), FrameLimitMs);
    }

    /// <returns>The duration of each frame in milliseconds.</returns>
    static List<double> Load(LargeTables package)
    {
        Shared.Forget();
        using var app = new App(new AppSetup { Package = package, Workers = TaskScheduler.Default });
        Md5.NeedMD5 = false;
        LoadResPolicy.SetPolicy(4);
        var isLoaded = false;
        TableManager.Instance.OnResUpdateCompleted(() => isLoaded = true);
        var times = new List<double>();
        while (!isLoaded)
        {
            var start = Stopwatch.GetTimestamp();
            ExlDataManger.Instance.Update();
            app.Step();
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            Thread.Sleep(1);
        }
        return times;
    }
}
