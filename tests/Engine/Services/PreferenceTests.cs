/*
 * Checks that Preferences last from one run to the next and recover from damaged files. The runs
 * of a test share one file store, so a stage loads what the one before it saved. Changes are saved
 * at the end of a frame or when the stage is disposed. The save before the latest is kept in
 * preferences.last.json as a fallback.
 */
using System.Text;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class PreferenceTests
{
    readonly MemoryFiles files = new("/preferences");

    /// <summary>Simulates one run of the app, from start to exit.</summary>
    List<LogEntry> Run(Action<Preferences> use)
    {
        // No step is needed here, because disposing the stage saves the changes.
        using var stage = new Stage(change: setup => setup with { Preferences = files });
        use(stage.App.Preferences);
        return stage.Lines;
    }

    string? Saved => ((IFileSource)files).Read("preferences.json") is { } data ? Encoding.UTF8.GetString(data) : null;

    [Fact]
    public void Values_persist_across_runs_with_their_types()
    {
        // The values probe the limits of float. For example, 16777217 is 2^24 + 1, which a float
        // rounds to 16777216, and float.Epsilon is the smallest value above zero.
        float[] floats = [0, 1, -0.1f, 1e9f, 1e-20f, 16777217, float.MaxValue, float.Epsilon];
        Run(preferences =>
        {
            preferences.SetInt("DisplayLevelString", int.MinValue);
            preferences.SetString("HotDownRes", "热\"更\n\0");
            for (var i = 0; i < floats.Length; i++) preferences.SetFloat("f" + i, floats[i]);
            // NaN is refused, and the value 0 stored for "f0" must stay, as the next run checks.
            Assert.Throws<ArgumentOutOfRangeException>(() => preferences.SetFloat("f0", float.NaN));
        });
        Assert.Empty(Run(preferences =>
        {
            Assert.Equal(int.MinValue, preferences.GetInt("DisplayLevelString"));
            Assert.Equal("热\"更\n\0", preferences.GetString("HotDownRes"));
            // The fallback 7 is not among the values, so a lost entry would be noticed.
            Assert.Equal(floats, floats.Select((_, i) => preferences.GetFloat("f" + i, 7)));
            Assert.True(preferences.Has("f1") && !preferences.Has("f99"));
            // Asking for the wrong type gives the fallback: "f1" was stored as a float and
            // "HotDownRes" as a string.
            Assert.Equal((7, 7f), (preferences.GetInt("f1", 7), preferences.GetFloat("HotDownRes", 7)));
            Assert.Equal("x", preferences.GetString("f99", "x"));
        }));
    }

    [Fact]
    public void Changes_are_saved_at_the_end_of_the_frame()
    {
        using var stage = new Stage(change: setup => setup with { Preferences = files });
        stage.App.Preferences.SetInt("a", 1);
        stage.App.Preferences.SetInt("a", 2);
        Assert.Null(Saved);
        stage.Step();
        Assert.Contains("\"a\": 2", Saved);
        // With the file gone, a new save would be visible. Setting the value that is already there
        // is no change, so none may happen.
        files.Delete("preferences.json");
        stage.App.Preferences.SetInt("a", 2);
        stage.Step();
        Assert.Null(Saved);
    }

    [Theory]
    [InlineData("")]
    [InlineData("{\"a\": 3, \"b")]
    [InlineData("[1]")]
    [InlineData("\0\0\0\0")]
    public void Corrupt_file_logs_once_and_falls_back_to_the_previous_save(string broken)
    {
        Run(preferences => preferences.SetInt("a", 1));
        // The second run moves the first save to the fallback: the current file now holds 2 and
        // the previous one 1.
        Run(preferences => preferences.SetInt("a", 2));
        files.Put("preferences.json", Encoding.UTF8.GetBytes(broken));
        Assert.Single(Run(preferences =>
        {
            Assert.Equal(1, preferences.GetInt("a"));
            // This change is saved together with the recovered value, so the next run reads both
            // and logs nothing.
            preferences.SetInt("b", 5);
        }));
        Assert.Empty(Run(preferences => Assert.Equal((1, 5), (preferences.GetInt("a"), preferences.GetInt("b")))));

        // With both files damaged the preferences start empty, and still a single line is logged.
        files.Put("preferences.json", Encoding.UTF8.GetBytes(broken));
        files.Put("preferences.last.json", Encoding.UTF8.GetBytes(broken));
        Assert.Single(Run(preferences => Assert.False(preferences.Has("a"))));
    }

    [Theory]
    [InlineData("")]
    [InlineData("{ \"f\": 1e999 }")]
    [InlineData("a folder")]
    [InlineData("a dead link")]
    public void Settings_are_saved_again_after_both_files_were_damaged(string damage)
    {
        var home = Directory.CreateTempSubdirectory("vorn-settings-");
        try
        {
            foreach (var name in new[] { "preferences.json", "preferences.last.json" })
            {
                var path = Path.Combine(home.CreateSubdirectory("settings").FullName, name);
                // A folder with content cannot be replaced like a file, and a dead link is a
                // directory entry although its target does not exist.
                if (damage == "a folder") Directory.CreateDirectory($"{path}/inner");
                else if (damage == "a dead link") File.CreateSymbolicLink(path, $"{path}.moved");
                else File.WriteAllText(path, damage);
            }
            // The first run meets the damage and reads 0. The next two must read 1 and 2, which
            // shows that saving works again.
            for (var run = 0; run < 3; run++)
            {
                using var stage = new Stage(change: new DesktopServices { Home = home.FullName }.AddTo);
                Assert.Equal(run, stage.App.Preferences.GetInt("runs"));
                stage.App.Preferences.SetInt("runs", run + 1);
                stage.Step();
            }
        }
        finally
        {
            home.Delete(recursive: true);
        }
    }
}
