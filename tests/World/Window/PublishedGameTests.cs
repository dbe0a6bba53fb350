using System.Diagnostics;
using Microsoft.Data.Sqlite;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>
/// Plays the game and the server as they are published, each in its own process. Input goes through xdotool alone; progress is
/// read from the game's log and the server's database.
/// </summary>
public sealed class PublishedGameTests : IDisposable
{
    static readonly string Programs = Path.Combine(SampleWorld.Root, "out", "test-programs");
    static readonly TimeSpan StepTimeout = TimeSpan.FromMinutes(4), PollInterval = TimeSpan.FromSeconds(0.2);

    // A repeated tap may land on the screen before or after its own. These positions are harmless there: the row at y 1140
    // misses the login buttons, Create misses Delete, and Next hits the attack button instead of the ground.
    static readonly (int X, int Y) AccountField = (200, 1070), Register = (208, 1200), RandomName = (420, 1140),
        Create = (528, 1140), Play = (360, 1140), Tracker = (130, 290), Next = (620, 1160);

    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-published-");
    readonly InputDriver input = new(forThisProcess: false);
    readonly GameServer server;
    readonly GameProcess game;

    public PublishedGameTests()
    {
        server = new GameServer(ServerData, Path.Combine(Programs, "server", "vorn-server"), withTutorial: true);
        game = new GameProcess(Path.Combine(Programs, "game", "vorn"), Path.Combine(folder.FullName, "home"), server, input);
    }

    string ServerData => Path.Combine(folder.FullName, "server");

    public void Dispose()
    {
        game.Dispose();
        server.Dispose();
        input.Dispose();
        folder.Delete(recursive: true);
    }

    [Fact(Explicit = true)]
    public void New_player_gets_from_registration_to_the_first_kill()
    {
        Repeat("the login", () => game.ReadLog().Any(static line => line.Contains("[启动-7]")), pause: 1, static () => { });
        input.Focus("Vorn");
        Repeat("an account", () => IsStored<Account>("accounts"), pause: 1, Tap(AccountField), FillInAndRegister);
        Repeat("a role", () => IsStored<Role>("roles"), pause: 0.5, Tap(RandomName), Tap(Create));
        Repeat("the valley", () => IsStored<Location>("locations"), pause: 1, Tap(Play));
        Repeat("the elder", () => HasTask(static log => log.State == TaskState.Reached), pause: 2, Tap(Tracker));
        Repeat("the hunt", () => HasTask(static log => log is { Task: 2, State: TaskState.InProgress }),
            pause: 0.5, Tap(Tracker), Tap(Next), Tap(Next), Tap(Next));
        // Another tap on the tracker would interrupt the fight, so this pause is long.
        Repeat("a kill", () => HasTask(static log => log is { Task: 2, Progress: > 0 }), pause: 15, Tap(Tracker));

        Assert.DoesNotContain(game.ReadLog(), static line => line.Split(':')[0] is "Error" or "Exception" or "Assert");

        // A repetition appends to both fields, which leaves them valid.
        void FillInAndRegister()
        {
            input.Type("Mi\topen sesame");
            Tap(Register)();
        }
    }

    Action Tap((int X, int Y) point) => () => input.Click(point.X, point.Y);

    /// <summary>Runs the actions in turn, again and again, until the goal is reached.</summary>
    /// <param name="pause">Seconds after each action. It grows over time, so that a slow game doesn't fall behind.</param>
    void Repeat(string goal, Func<bool> isReached, double pause, params Action[] actions)
    {
        var (watch, count, nextTime) = (Stopwatch.StartNew(), 0, 0.0);
        while (!isReached())
        {
            if (game.HasExited || watch.Elapsed > StepTimeout)
            {
                Assert.Fail($"The game {(game.HasExited ? "exited" : "timed out")} before {goal}. Its log ends:\n"
                    + $"{string.Join('\n', game.ReadLog().TakeLast(20))}\nThe server's log:\n{server.Log}");
            }
            if (watch.Elapsed.TotalSeconds >= nextTime)
            {
                actions[count++ % actions.Length]();
                nextTime = watch.Elapsed.TotalSeconds + (pause * (1 + watch.Elapsed.TotalMinutes));
            }
            Thread.Sleep(PollInterval);
        }
        TestContext.Current.TestOutputHelper!.WriteLine($"Reached {goal} after {watch.Elapsed.TotalSeconds:F0} s.");
    }

    bool HasTask(Func<TaskLog, bool> matches) => IsStored("tasks", matches);

    /// <summary>Reads a copy of the database, because the running server keeps it locked.</summary>
    bool IsStored<T>(string table, Func<T, bool>? matches = null) where T : class
    {
        var copy = folder.CreateSubdirectory("copy");
        try
        {
            foreach (var file in new DirectoryInfo(ServerData).GetFiles("world.db*"))
            {
                file.CopyTo(Path.Combine(copy.FullName, file.Name));
            }
            using var database = new Database(copy.FullName);
            return new Table<T>(database, table).All.Any(matches ?? (static _ => true));
        }
        catch (Exception e) when (e is IOException or SqliteException)
        {
            // The server wrote during the copy; the caller polls again.
            return false;
        }
        finally
        {
            copy.Delete(recursive: true);
        }
    }
}
