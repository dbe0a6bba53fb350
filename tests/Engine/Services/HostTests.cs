/*
 * Checks the calls an app makes to its host shell and the events that come back. Shell.Call passes
 * a method name with arguments and converts the result to the requested type; a failure becomes a
 * log line and a default value. Events are JSON texts that wait until the stage steps and then go
 * to Shell.Receiver, so a test sets the receiver first and steps afterwards. FakeShell supplies
 * scripted results, while other tests use the desktop shell, at the end together with the full
 * DesktopServices on a temporary home folder.
 */
using Vorn.Engine.Headless;
using Vorn.Engine.Platform;

namespace Vorn.Engine.Tests;

public sealed class HostTests
{
    /// <summary>
    /// Records.Read fills these fields from an event's JSON, so their names must match its members.
    /// </summary>
    sealed class Event
    {
        public string msgName = "";
        public string data = "";
    }

    sealed class Memory
    {
        /// <summary>
        /// The fields start at 0, so the positive values expected later prove that they were read
        /// from the JSON.
        /// </summary>
        public float maxMemory = 0, totalMemory = 0, freeMemory = 0;
    }

    /// <summary>
    /// Answers at once with the path given to it, so no real dialog opens during a test.
    /// </summary>
    sealed class Dialogs(string? picked) : IFileDialogs
    {
        public Task<string?> PickImage() => Task.FromResult(picked);
    }

    [Fact]
    public void Failed_host_call_is_logged_and_returns_no_value()
    {
        var shell = new FakeShell { Results = { ["getVersionCode"] = 57, ["getPlatformId"] = null, ["GetBrightness"] = 1f } };
        using var stage = new Stage(change: setup => setup with { Shell = shell });
        Assert.Equal(57, stage.App.Shell.Call<int>("getVersionCode"));
        Assert.Equal(1, stage.App.Shell.Call<float>("GetBrightness", "now", 3));
        // Null is a valid result for a string, so nothing is logged.
        Assert.Null(stage.App.Shell.Call<string>("getPlatformId"));
        Assert.Empty(stage.Lines);
        Assert.Equal("GetBrightness(now, 3)", shell.Calls[1]);

        // Four calls fail, each with one log line: a number read as a string, a null read as an
        // int, and two methods that have no scripted result.
        Assert.Null(stage.App.Shell.Call<string>("getVersionCode"));
        Assert.Equal(0, stage.App.Shell.Call<int>("getPlatformId"));
        Assert.False(stage.App.Shell.Call<bool>("IsNeedLoadObbFile"));
        stage.App.Shell.Call("showCommunity", "");
        Assert.Equal(4, stage.Lines.Count);
        Assert.All(stage.Lines, line => Assert.Matches("^Call '\\w+' on android main activity failed with error :.+", line.Text));
    }

    [Fact]
    public void Events_reach_their_receiver_in_order_on_the_main_thread()
    {
        var shell = new FakeShell();
        using var stage = new Stage(change: setup => setup with { Shell = shell });
        var received = new List<string>();
        stage.App.Shell.Receiver = json =>
        {
            // The thread id shows where the receiver ran: "late" is reported on another thread but
            // must arrive on this one.
            received.Add($"{json}@{Environment.CurrentManagedThreadId}");
            // The failure of one event must be logged and must not keep the next one from being
            // delivered.
            if (json == "early") throw new InvalidOperationException("early fails on purpose");
        };
        shell.Report("early");
        Assert.Empty(received);
        var other = new Thread(() => shell.Report("late"));
        other.Start();
        // Waiting for the thread ensures that "late" is queued behind "early" before the step,
        // which fixes the expected order.
        other.Join();
        stage.Step();
        var here = Environment.CurrentManagedThreadId;
        Assert.Equal([$"early@{here}", $"late@{here}"], received);
        Assert.Single(stage.Lines, line => line.Text.Contains("early fails on purpose"));
    }

    [Fact]
    public void Desktop_host_handles_the_start_up_calls_of_the_game()
    {
        var device = new FakeDevice();
        using var stage = new Stage(change: setup => setup with { Device = device });
        var shell = stage.App.Shell;
        var events = new List<string>();
        shell.Receiver = events.Add;
        stage.Step();
        Assert.Equal(["""{"msgName":"INIT_CALLBACK","data":{"game_id":"9187","partner_id":"250","game_pkg":"pilvo"}}"""], events);
        Assert.Equal(("9187", "250"), (shell.Call<string>("getPlatformId"), shell.Call<string>("getChannelId")));
        Assert.Equal(72, shell.Call<int>("getVersionCode"));
        Assert.Equal("0", shell.Call<string>("GetApplicationData", "PLAY_WHILE_DOWNLOADING_VERCODE"));
        var memory = Records.Read<Memory>(shell.Call<string>("GetMemory")!)!;
        // The two exact values do not depend on the machine that runs the test, whereas
        // totalMemory has a lower bound only.
        Assert.True(memory is { maxMemory: 8192, totalMemory: > 1, freeMemory: 4096 });

        shell.Call("openApplicationMarket", "https://example.org/game?a=1&b=$(reboot)");
        // The local file and the option-like text are dropped silently: one address is opened in
        // total, and no line is logged.
        shell.Call("openApplicationMarket", "file:///bin/sh");
        shell.Call("openApplicationMarket", "--help");
        // The address must arrive unchanged, with "$(reboot)" as plain text.
        Assert.Equal("https://example.org/game?a=1&b=$(reboot)", device.OpenedUrls.Single().AbsoluteUri);
        Assert.Empty(stage.Lines);

        shell.Call("RestartApplication", "");
        Assert.True(stage.App is { Quitting: true, ExitCode: 75 });
    }

    [Theory]
    [InlineData(false, "no_dialog")]
    [InlineData(true, "unreadable")]
    public void Image_that_cannot_be_picked_is_reported_with_the_reason(bool hasDialogs, string reason)
    {
        // The new file is empty: it can be picked, but it holds no image, which gives the reason
        // "unreadable".
        var broken = Path.GetTempFileName();
        try
        {
            var shell = new DesktopShell(dialogs: hasDialogs ? new Dialogs(broken) : null);
            using var stage = new Stage(change: setup => setup with { Shell = shell });
            var events = new List<string>();
            stage.App.Shell.Receiver = events.Add;
            stage.App.Shell.Call("OpenGallery");
            // The first event is INIT_CALLBACK, so the answer to OpenGallery is found at index 1.
            stage.StepUntil(() => events.Count > 1);
            var failed = Records.Read<Event>(events[1])!;
            Assert.Equal(("OPEN_GALLERY_FAILED", reason), (failed.msgName, failed.data));
        }
        finally
        {
            File.Delete(broken);
        }
    }

    [Fact]
    public void Desktop_services_keep_all_files_under_the_home_folder()
    {
        var home = Directory.CreateTempSubdirectory("vorn-home-");
        try
        {
            var package = home.CreateSubdirectory("package/assets/res").FullName;
            File.WriteAllText(Path.Combine(package, "a"), "packed");
            var image = Path.Combine(home.FullName, "image");
            // The picture has to be a real one, because a file that cannot be decoded is reported
            // as failed.
            var png = new SkiaImageCodec().EncodePng(new ImageData(1, 1, [1, 2, 3, 255]));
            File.WriteAllBytes(image, png);
            var services = new DesktopServices
            {
                Home = home.FullName,
                Package = Path.Combine(home.FullName, "package"),
                Dialogs = new Dialogs(image),
            };
            // Disposing this stage ends the first run, so its preferences are on disk before the
            // second stage below reads them.
            using (var stage = new Stage(change: services.AddTo))
            {
                stage.App.Preferences.SetInt("a", 1);
                // The web service also answers addresses inside the package, though not within a
                // fixed number of steps.
                var request = stage.App.Web.Get($"jar:file://{stage.App.Files.DataPath}!/assets/res/a");
                stage.StepUntil(() => request.Done);
                Assert.Equal("packed", request.Text);

                var events = new List<string>();
                stage.App.Shell.Receiver = events.Add;
                stage.App.Shell.Call("OpenGallery");
                stage.StepUntil(() => events.Count > 1);
                var picked = Records.Read<Event>(events[1])!;
                Assert.Equal("OPEN_GALLERY_CALLBACK", picked.msgName);
                Assert.Equal(png, stage.App.Files.Read(picked.data));
                // The app gets the picture under an address that Files can read, while the path
                // the user picked stays out of its reach.
                Assert.Null(stage.App.Files.Read(image));
            }
            var found = home.GetFileSystemInfos().Select(info => info.Name).Order();
            // The test itself made "image" and "package"; the services may add just the other
            // three.
            Assert.Equal(["cache", "data", "image", "package", "settings"], found);
            using var again = new Stage(change: services.AddTo);
            Assert.Equal(1, again.App.Preferences.GetInt("a"));
        }
        finally
        {
            home.Delete(recursive: true);
        }
    }
}
