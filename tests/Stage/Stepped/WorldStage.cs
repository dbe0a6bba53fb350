using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Engine.Platform;
using Vorn.Server;
using Vorn.Server.Tests;
using ServerSettings = Vorn.Server.Settings;

namespace Vorn.World.Tests;

/// <summary>
/// The sample world's server and any number of real clients on one manual clock. Only one of them runs at a time, and all
/// random numbers are seeded, so a test is repeatable and takes no longer than its frames need. See tests/Stage/README.md.
/// </summary>
sealed class WorldStage : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-stage-");
    readonly ManualTime time = new();
    readonly List<GameClient> clients = [];
    readonly string package;

    /// <param name="change">Overrides server settings, such as Bots and CreaturesWander.</param>
    /// <param name="seed">For the server's random numbers.</param>
    public WorldStage(Func<ServerSettings, ServerSettings>? change = null, int seed = 1)
    {
        var settings = new ServerSettings
        {
            Folder = folder.FullName,
            World = SampleWorld.WorldFile,
            Content = SampleWorld.Content,
        };
        Server = new SteppedServer(change?.Invoke(settings) ?? settings, time, seed);
        package = SampleWorld.InstallPackage(folder.FullName, "http://127.0.0.1");
    }

    public SteppedServer Server { get; }

    /// <summary>Seconds of game time since the stage was created.</summary>
    public double Time { get; private set; }

    /// <summary>In seconds.</summary>
    public double FrameLength { get; set; } = 1 / 30.0;

    /// <summary>Holds back the web API's response to the method of this name until the task completes.</summary>
    public Func<string, Task> WebDelay { get; init; } = static _ => Task.CompletedTask;

    public Simulation Simulation => Server.Core.Simulation!;

    /// <summary>Returns the server's side of the character with this role name.</summary>
    public PlayerCharacter Character(string name) => Server.Player(name).Visit!.Character;

    /// <summary>Returns a platform for <see cref="Start"/> that opens a real window on this process's display.</summary>
    /// <param name="defersUploads">
    /// True spreads uploads to the GPU over frames, as the game does. What a frame shows then depends on the machine's speed.
    /// </param>
    public Func<AppSetup> Window(int width, int height, bool defersUploads = false) => () => Desktop.Open(
        new DesktopOptions("Vorn", Path.Combine(folder.FullName, "home"))
        {
            Size = (width, height),
            LocalServers = true,
            Time = defersUploads ? TimeProvider.System : time,
        });

    /// <summary>
    /// Starts a client and steps to its login view. The first client runs on the test's thread, so the test can use its
    /// singletons directly; the others are reached through <see cref="GameClient.Get"/> and <see cref="GameClient.Run"/>.
    /// </summary>
    /// <param name="platform">Returns the platform to run on, such as a <see cref="Window"/>. The default is headless.</param>
    public GameClient Start(Func<AppSetup>? platform = null)
    {
        var network = new LocalNetwork(Server, time);
        var client = new GameClient(this, ownThread: clients.Count > 0, network, () => (platform?.Invoke() ?? Headless()) with
        {
            Time = time,
            Random = new Random(clients.Count),
            Workers = new InlineTaskScheduler(),
            Package = Files.OpenPackage(package),
            Network = () => new LocalWeb(Server.Core.BackEnd, SampleWorld.Content, WebDelay),
        });
        clients.Add(client);
        client.WaitForPanel("login_view");
        return client;
    }

    /// <summary>Starts a client, registers an account and a role of that name, and steps until the map runs.</summary>
    /// <param name="withTutorial">By default the role has finished the tutorial and has all functions.</param>
    public GameClient Join(string name, int career = 1, Func<AppSetup>? platform = null, bool withTutorial = false)
    {
        var client = Start(platform);
        client.SignIn(name);
        var role = client.CreateRole(name, career);
        if (!withTutorial) Server.Core.Tutorial.Skip(role);
        client.EnterWorld(role);
        return client;
    }

    /// <summary>Ends a client as if its process had been killed.</summary>
    public void Kill(GameClient client)
    {
        client.Network.Cut(serverNotices: true);
        clients.Remove(client);
        client.Dispose();
    }

    /// <summary>Runs one frame of each client. Responses to its requests arrive in time for its next frame.</summary>
    public void Step()
    {
        time.Advance(FrameLength);
        Time += FrameLength;
        Server.CatchUp();
        foreach (var client in clients) client.Step();
    }

    public void Wait(double seconds)
    {
        for (var frames = Math.Round(seconds / FrameLength); frames > 0; frames--) Step();
    }

    /// <summary>Steps until the condition holds; after that many seconds of game time, fails with the logs.</summary>
    public void StepUntil(Func<bool> condition, double seconds = 60)
    {
        for (var waited = 0.0; !condition(); waited += FrameLength)
        {
            if (waited > seconds) Assert.Fail($"Timed out.\n{string.Join('\n', RecentLog())}");
            Step();
        }
    }

    public void Dispose()
    {
        clients.ForEach(static client => client.Dispose());
        Server.Dispose();
        folder.Delete(recursive: true);
    }

    IEnumerable<string> RecentLog() => clients
        .SelectMany(static client => client.Errors.Take(5).Concat(client.Lines.TakeLast(10).Select(static line => line.Text)))
        .Concat(Server.Log.TakeLast(5));

    static AppSetup Headless() => new()
    {
        Device = new FakeDevice(language: DeviceLanguage.English),
        Graphics = new RecordingDevice { RecordsGeometry = false },
    };
}
