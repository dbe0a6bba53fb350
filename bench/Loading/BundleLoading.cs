/*
 * Measures how long frames get while bundles load, and how much managed memory the assets take.
 * Run writes the sample package to a temporary folder, opens the app on it and loads in two
 * phases, the first a small one that gets the code compiled. Load requests a range of bundles and
 * steps the app until the grid has received them all. The heap is measured last, before and after
 * the assets are released.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform;

namespace Vorn.Bench;

/// <summary>Frame times while a thousand bundles, all requested at once, are loaded and drawn.</summary>
static class BundleLoading
{
    const int WarmUpBundles = 20, FramesAfterLoad = 60;

    public static IEnumerable<Result> Run()
    {
        var folder = Directory.CreateTempSubdirectory("vorn-bench-").FullName;
        try
        {
            var package = Path.Combine(folder, "package");
            SampleBundles.Write(package);
            using var app = new App(Desktop.Open(new DesktopOptions("Vorn", folder) { Package = package, Size = (720, 1280) }));
            Md5.NeedMD5 = false;
            AES.NeedAES = false;
            LoadResPolicy.SetPolicy(4);
            _ = LoadController.Instance;
            var grid = new AssetGrid(app);
            // The elements are evaluated from top to bottom, and the order matters: the second
            // phase counts on the first, and the heap is read with everything loaded. Load returns
            // a finished array, so the work is done before the app and folder go.
            return
            [
                .. Load(app, grid, "cold JIT", 0, WarmUpBundles),
                .. Load(app, grid, "warm JIT", WarmUpBundles, SampleBundles.Count),
                new Result("managed heap with all bundles loaded, MB", HeapMegabytes()),
                new Result("  after releasing the unused assets, MB", ReleaseAndMeasureHeap(app)),
            ];
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    static Result[] Load(App app, AssetGrid grid, string phase, int from, int to)
    {
        for (var i = from; i < to; i++)
        {
            // For an asset of the other kind, each cast gives null; the grid then puts a texture
            // on its own quad.
            CacheOf(i).RequestRes(SampleBundles.PathOf(i), (_, asset) => grid.Add(asset as Mesh, asset as Texture));
        }
        var frames = new List<(double Total, double Cpu)>();
        // Only frames that end with everything loaded count as idle. The grid's count runs on
        // across phases, so it is compared with the end of the range: 1,000 in the second phase,
        // not 980.
        for (var idleFrames = 0; idleFrames < FramesAfterLoad; idleFrames += grid.Count == to ? 1 : 0)
        {
            var (start, cpuStart) = (Stopwatch.GetTimestamp(), ThreadCpuMilliseconds());
            app.Step();
            frames.Add((Stopwatch.GetElapsedTime(start).TotalMilliseconds, ThreadCpuMilliseconds() - cpuStart));
        }
        return
        [
            Summarize($"{to - from} bundles, {phase}: longest frame, ms", frames.Select(static frame => frame.Total)),
            Summarize("  main thread CPU time, ms", frames.Select(static frame => frame.Cpu)),
        ];
    }

    static Result Summarize(string name, IEnumerable<double> milliseconds)
    {
        var sorted = milliseconds.Order().ToArray();
        // Indexing from the end needs at least two frames; Load always records 60 or more.
        return new Result(name, sorted[^1], Details: $"second longest {sorted[^2]:0.0}, median {Race.Median(sorted):0.0}");
    }

    static long ReleaseAndMeasureHeap(App app)
    {
        for (var i = 0; i < SampleBundles.Count; i++) CacheOf(i).RemoveResRef(SampleBundles.PathOf(i));
        LoadController.Instance.ClearUnuseRes();
        // The graphics device frees its copies one frame after the assets are collected.
        _ = HeapMegabytes();
        app.Step();
        return HeapMegabytes();
    }

    static AbstractBaseLab CacheOf(int index) => SampleBundles.IsMesh(index) ? MeshLab.Instance : TextureLab.Instance;

    /// <summary>
    /// Collects first, so that garbage isn't counted, and rounds down to whole megabytes: 5,242,879
    /// bytes give 4.
    /// </summary>
    static long HeapMegabytes() => GC.GetTotalMemory(forceFullCollection: true) >> 20;

    /// <summary>Unlike wall-clock time, this excludes time spent waiting for other processes.</summary>
    static double ThreadCpuMilliseconds()
    {
        // Linux's number for the CPU clock of the calling thread, so this has to be called on the
        // thread that steps the app.
        const int threadCpuClock = 3;
        var time = new long[2];
        _ = GetTime(threadCpuClock, time);
        // 2 seconds and 500,000,000 nanoseconds give 2000 + 500 = 2500 ms.
        return (time[0] * 1e3) + (time[1] / 1e6);
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    static extern int GetTime(int clock, long[] secondsAndNanoseconds);
}
