using System.Diagnostics;
using Vorn.Bench;
using Vorn.Core;
using Vorn.Engine;

// Loads all tables of the start-up like the first start of a player, and tells how long single frames take. Other programs
// on the machine make them longer, so only a quiet one tells the truth.
const int Rows = 10_000, LongestFrame = 50;

var package = new LargeTables();
// Empty tables first, to learn which there are. What reads rows is as cold afterwards as at a player's start.
Load();
package.Rows = Rows;
package.MakeAgain();
GC.Collect();
var frames = Load();

Console.WriteLine($"{package.Count} tables of {Rows:N0} rows, {package.Length / 1e6:N0} MB");
Console.WriteLine($"{frames.Sum():N0} ms in {frames.Count} frames");
Console.WriteLine($"longest frame {frames.Max():N0} ms, at most {LongestFrame} ms");
return frames.Max() <= LongestFrame ? 0 : 1;

List<double> Load()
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
