namespace Vorn.Server;

/// <summary>
/// The game's composition root: register a new feature in the constructor. It opens no sockets and starts no timers; its host
/// delivers the messages and calls <see cref="Tick"/>, in real time (<see cref="GameServer"/>) or on a test's clock.
/// </summary>
sealed class ServerCore : IDisposable
{
    readonly Database database;

    /// <param name="ports">Returns the ports that clients are told to connect to.</param>
    /// <exception cref="IOException">The data folder or the world file can't be used.</exception>
    public ServerCore(Settings settings, TimeProvider time, Random random, Action<string> log, Func<(int Game, int Web)> ports)
    {
        var world = settings.World is null ? null : WorldFile.Read(settings.World);
        DataFolder.Create(settings.Folder);
        database = new Database(settings.Folder);
        Thread = new WorldThread(log);
        BackEnd = new BackEnd(DataFolder.WebKey(settings.Folder), log);
        Routes = new Routes(log);

        _ = new StartUp(BackEnd, log);
        BackEnd.On("Server.list", _ => ApiResponse.Success(Realms.List("127.0.0.1", ports().Game)));
        if (settings.Content != null) _ = new ContentVersions(BackEnd, settings.Content, () => $"http://127.0.0.1:{ports().Web}");
        _ = new UserReports(BackEnd, Path.Combine(settings.Folder, "reports"), settings.ReportQuota, log);
        _ = new PhoneCodes(BackEnd, Thread, settings.Folder, time);

        var uids = new Uids();
        var accounts = new Accounts(BackEnd, database, Thread, settings, time);
        var roles = new Roles(Routes, database, time, random);
        Sessions = new Sessions(Routes, accounts, roles, settings, time);
        var entrance = new Entrance(Routes, Sessions, roles, uids, time);
        var bags = new Bags(
            Routes, database, roles, entrance, Sessions, world?.Looks ?? LookBook.Empty, world?.Bags ?? BagRules.None);
        _ = new Rankings(Routes, roles);
        Worship.Register(Routes);
        var chat = new Chat(Routes, entrance, Sessions, time);
        var lobby = new Lobby(Routes, database, Sessions, entrance, roles, bags, chat, uids);
        var functions = new Functions(lobby, world?.Functions ?? [], world?.Tasks ?? []);
        Tutorial = new Tutorial(lobby, functions, world?.TutorialSteps ?? [], settings.Tutorial);
        if (world is null) return;
        var gifts = new Gifts(lobby, time);

        // Last, so that a client has received the role's other state by the time it is sent to a map.
        Simulation = new Simulation(lobby, world, settings, time, random, log);
        Simulation.Tasks.Finishing += functions.OpenRewards;
        Simulation.Tasks.Finishing += gifts.Promise;
    }

    public WorldThread Thread { get; }

    public BackEnd BackEnd { get; }

    public Routes Routes { get; }

    public Sessions Sessions { get; }

    public Tutorial Tutorial { get; }

    /// <summary>Null without a world file.</summary>
    public Simulation? Simulation { get; }

    /// <summary>Call on the world thread, once per <see cref="Simulation.TickInterval"/>.</summary>
    public void Tick()
    {
        Sessions.EndExpired();
        Simulation?.Tick();
    }

    public void Dispose()
    {
        Thread.Dispose();
        Simulation?.Dispose();
        database.Dispose();
    }
}
