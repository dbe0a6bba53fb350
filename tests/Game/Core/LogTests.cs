/*
 * Checks what CustomDebug writes to the log file and passes to the script callback, what Consult
 * collects for the network report, and which device details it gives out. Each test has its own
 * stage over an in-memory cache, so files put there before the first Log2File call look like logs
 * of earlier runs. Tests that read the network report call ErrorReporting.Start before they log.
 */
using System.Text.RegularExpressions;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

public sealed class LogTests : IDisposable
{
    const string Folder = "/cache/logs/";

    readonly MemoryFiles cache = new("/cache");
    readonly GameStage stage;

    public LogTests() => stage = new GameStage(setup => setup with { Cache = cache });

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Each_run_has_a_log_file_and_the_ten_newest_are_kept()
    {
        // Each old file moves up one number and the old log9 is dropped: 0, 3 and 8 become 1, 4
        // and 9 with their contents, which the string 038 proves. Gaps stay.
        foreach (var run in new[] { 0, 3, 8, 9 }) cache.Put($"logs/log{run}.txt", [(byte)('0' + run)]);
        // Moves the stage's clock by 2:05:09.007 from noon, which gives the time expected below.
        stage.Step(new TimeSpan(0, 2, 5, 9, 7).TotalSeconds);
        CustomDebug.Log2File("first", LogLevel.Info);
        // A line break at the end is not doubled, and a level without a name is written as its
        // number.
        CustomDebug.Log2File("second\n", (LogLevel)7);
        CustomDebug.Log2File("third", LogLevel.Error);

        var files = stage.App.Files;
        Assert.Equal(["log0.txt", "log1.txt", "log4.txt", "log9.txt"], files.List(Folder).Select(file => file[Folder.Length..]));
        Assert.Equal("038", string.Concat(new[] { 1, 4, 9 }.Select(run => files.ReadText($"{Folder}log{run}.txt"))));
        const string time = "14:05:09'007";
        Assert.Equal(
            $"[Info] {time} first\n[7] {time} second\n[Error] {time} third\n", files.ReadText(CustomDebug.log_file_url!));
        Assert.Equal([$"[Error] {time} third"], stage.Errors);
    }

    [Fact]
    public void Concurrent_threads_write_whole_lines_to_the_log_file()
    {
        // This is the one line beyond 4 * 50 = 200, and lines[1..] skips it.
        CustomDebug.Log2File("main", LogLevel.Info);
        var text = new string('x', 200);
        var threads = Enumerable.Range(0, 4).Select(_ => new Thread(() =>
        {
            for (var i = 0; i < 50; i++) CustomDebug.Log2File(text, LogLevel.Info);
        })).ToArray();
        foreach (var thread in threads) thread.Start();
        foreach (var thread in threads) thread.Join();
        var lines = stage.App.Files.ReadText($"{Folder}log0.txt")!.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        Assert.Equal(201, lines.Length);
        Assert.All(lines[1..], line => Assert.Matches($"^\\[Info\\] [\\d:']+ {text}$", line));
    }

    [Fact]
    public void Script_log_callback_receives_everything_but_its_own_output()
    {
        ErrorReporting.Start();
        var heard = new List<string>();
        CustomDebug.LogCallBack = (type, text) =>
        {
            heard.Add($"{type}:{text.Split('\n')[0]}");
            // Log calls made inside the callback are not handed back to it, or it would call
            // itself without end. They still reach the stage's log, and this error also the
            // network report.
            CustomDebug.LogError("from the callback");
            CustomDebug.LogWarningFormat("{0} of {1}", 1, 2);
        };
        CustomDebug.Log("a");
        // Without arguments the text is not treated as a format; string.Format would throw on the
        // lone brace.
        CustomDebug.LogErrorFormat("b {");
        stage.Step(frames: 3);
        Assert.Equal([$"{(int)LogKind.Info}:a", $"{(int)LogKind.Error}:b {{"], heard);
        Assert.Contains(stage.Lines, line => line is { Kind: LogKind.Warning, Text: "1 of 2" });
        Assert.Matches("(?s)b \\{.*from the callback", Consult.GetLogForNet());
    }

    [Fact]
    public void Errors_are_kept_in_four_blocks_and_the_oldest_is_evicted()
    {
        ErrorReporting.Start();
        Consult.AddNetString("quiet", "", (int)LogKind.Warning);
        Assert.False(Consult.GotError);
        // An entry is a little over 1,800 characters: the first leaves its block open, the second
        // fills it. Five blocks are filled and four kept, so 0a and 0b are gone.
        for (var block = 0; block < 5; block++)
        {
            // The block is not yet full when the second entry is added.
            Consult.AddNetString($"<{block}a>", new string('.', 1800), (int)LogKind.Exception);
            Consult.AddNetString($"<{block}b>", new string('.', 1800), (int)LogKind.Assert);
        }
        var text = Consult.GetLogForNet();
        Assert.Equal("1a 1b 2a 2b 3a 3b 4a 4b", string.Join(" ", Regex.Matches(text, "(?<=<)\\w+").Select(found => found.Value)));
        const string head = "--------------------type:";
        Assert.Matches($"^{head}Exception  time:[\\d-]{{10}} [\\d:]{{8}}\n<1a>\n\\.{{1800}}\n{head}Assert", text);
        // Reading the report also empties it.
        Assert.Equal("", Consult.GetLogForNet());
    }

    [Fact]
    public void Device_identifiers_are_withheld_until_the_account_service_is_ready()
    {
        // Made up in the form of an upper-case GUID and remembered, so the next call returns the
        // same value.
        var made = Consult.GetDeviceIDInfo();
        Assert.Matches("^[A-F0-9]{8}(-[A-F0-9]{4}){3}-[A-F0-9]{12}$", made);
        Assert.Equal((made, "", "", 0), DeviceInfo());
        Consult.SetSDKInitState(true);
        var device = stage.App.Device;
        Assert.Equal((device.Id, device.Model, device.SystemName, device.MemorySize), DeviceInfo());

        static (string, string, string, int) DeviceInfo() => (
            Consult.GetDeviceIDInfo(), Consult.GetDeviceModelInfo(),
            Consult.GetDeviceSystemInfo(), Consult.GetDeviceMemeryInfo());
    }
}
