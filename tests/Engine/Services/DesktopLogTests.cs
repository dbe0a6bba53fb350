/*
 * Checks how log entries are shared between a terminal and a file, and that a flood of them stays
 * bounded. Two tests pass DesktopLog.Write to a Log as its sink; the third passes a bare counter
 * and so measures the cut-off in Log itself, which Log.Deliver resets.
 */
using Vorn.Engine.Platform;

namespace Vorn.Engine.Tests;

public sealed class DesktopLogTests
{
    [Fact]
    public void Terminal_gets_only_problems_and_the_file_gets_the_whole_run()
    {
        var path = Path.GetTempFileName();
        // This text must be gone at the end, which shows that a run replaces the file and does not
        // append to it.
        File.WriteAllText(path, "an earlier run");
        using var terminal = new StringWriter();
        var log = new Log(new DesktopLog(path, terminal).Write);
        log.Info("started");
        log.Warning("slow");
        Assert.Equal("Warning: slow", terminal.ToString().Trim());
        Assert.Equal(["Info: started", "Warning: slow"], File.ReadAllLines(path));
        File.Delete(path);
    }

    [Fact]
    public void A_peers_texts_cannot_fill_the_memory_or_the_disk()
    {
        var path = Path.GetTempFileName();
        var log = new Log(new DesktopLog(path, TextWriter.Null).Write);
        var text = new string('x', 1 << 20);
        // The texts add up to almost 10 GiB, yet the file must end between 1 MiB and 100 MiB.
        for (var i = 0; i < 10_000; i++)
        {
            log.Info(text);
            log.Deliver();
        }
        Assert.InRange(new FileInfo(path).Length, 1 << 20, 100 << 20);
        File.Delete(path);
    }

    [Fact]
    public void A_flood_of_errors_within_a_frame_is_cut_off()
    {
        var count = 0;
        var log = new Log(_ => count++);
        for (var i = 0; i < 1_000_000; i++) log.Error("broken");
        Assert.InRange(count, 10_000, 50_000);
        log.Deliver();
        var before = count;
        log.Error("broken");
        Assert.Equal(before + 1, count);
    }
}
