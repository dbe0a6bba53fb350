using System.Diagnostics;
using System.Runtime.InteropServices;
using Vorn.Bench;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform;

// Asks for a thousand bundles at once, shows what is in them, and tells how long the frames took meanwhile:
// dotnet run -c Release --project bench/Loading
var folder = Directory.CreateTempSubdirectory("vorn-bench-").FullName;
try
{
    var package = Path.Combine(folder, "package");
    Stock.Write(package);
    using var app = new App(Desktop.Open(new DesktopOptions("Vorn", folder) { Package = package, Size = (720, 1280) }));
    (Md5.NeedMD5, AES.NeedAES) = (false, false);
    LoadResPolicy.SetPolicy(4);
    _ = LoadController.Instance;
    var show = new Show(app);
    // Once with few, so that what is measured is the loading and not the compiler.
    Load(app, show, "the first of them, with all code still to be compiled", 0, 20);
    Load(app, show, "all others", 20, Stock.Count);
    Console.WriteLine($"Memory: {Megabytes()} MB, without what nobody holds {Release(app)} MB");
}
finally
{
    Directory.Delete(folder, recursive: true);
}

static void Load(App app, Show show, string what, int from, int to)
{
    for (var i = from; i < to; i++)
    {
        Lab(i).RequestRes(Stock.PathOf(i), (_, asset) => show.Add(asset as Mesh, asset as Texture));
    }
    var frames = new List<(double Whole, double Worked)>();
    for (var rest = 0; rest < 60; rest += show.Count == to ? 1 : 0)
    {
        var (start, work) = (Stopwatch.GetTimestamp(), Worked());
        app.Step();
        frames.Add((Stopwatch.GetElapsedTime(start).TotalMilliseconds, Worked() - work));
    }
    Console.WriteLine($"{to - from} bundles, {what}:");
    Print("a whole frame", frames.Select(static frame => frame.Whole));
    Print("the main thread's own work in it", frames.Select(static frame => frame.Worked));
}

static long Release(App app)
{
    for (var i = 0; i < Stock.Count; i++) Lab(i).RemoveResRef(Stock.PathOf(i));
    LoadController.Instance.ClearUnuseRes();
    // The device frees its copies in the frame after the collector has found them.
    _ = Megabytes();
    app.Step();
    return Megabytes();
}

static AbstractBaseLab Lab(int number) => Stock.IsMesh(number) ? MeshLab.Instance : TextureLab.Instance;

static long Megabytes() => GC.GetTotalMemory(forceFullCollection: true) >> 20;

static void Print(string what, IEnumerable<double> milliseconds)
{
    var all = milliseconds.Order().ToArray();
    Console.WriteLine($"  {what}: {all[all.Length / 2]:0.0} ms mostly, {all[^2]:0.0} and {all[^1]:0.0} ms at most");
}

// Milliseconds. Other programs make frames longer, but not this.
static double Worked()
{
    const int thisThread = 3;
    var time = new long[2];
    _ = GetTime(thisThread, time);
    return (time[0] * 1e3) + (time[1] / 1e6);
}

[DllImport("libc", EntryPoint = "clock_gettime")]
static extern int GetTime(int clock, long[] secondsAndNanoseconds);
