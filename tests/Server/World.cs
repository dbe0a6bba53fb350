/*
 * Runs a GameServer that can be stopped and started again within one test. The folder, settings,
 * clock and log belong to the World and outlive a single server, so a restarted server finds the
 * data of the one before. The static Start creates the World and calls the instance method of the
 * same name; DisposeAsync stops the server and then deletes the folder.
 */
using System.Collections.Concurrent;
using CusProtobuf;

namespace Vorn.Server.Tests;

/// <summary>A server with free ports and a folder of its own, and a clock that can be put forward.</summary>
sealed class World : IAsyncDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-server-");
    readonly Settings settings;
    GameServer server = null!;

    World(Func<Settings, Settings>? change)
    {
        var settings = new Settings { Folder = folder.FullName, PasswordRounds = 1 };
        // Without a change, or if it returns null, the defaults apply. Every later start uses
        // these same settings.
        this.settings = change?.Invoke(settings) ?? settings;
    }

    public ForwardClock Clock { get; } = new();

    public ConcurrentQueue<string> Log { get; } = [];

    public WebClient Web { get; private set; } = null!;

    public static async Task<World> Start(Func<Settings, Settings>? change = null)
    {
        var world = new World(change);
        await world.Start();
        return world;
    }

    /// <summary>
    /// Makes a new server and a new WebClient, since the port can differ after a restart. A running
    /// server has to be stopped first. The random numbers begin again from the same seed.
    /// </summary>
    public async Task Start()
    {
        server = new GameServer(settings, Clock, new Random(1), Log.Enqueue);
        await server.Start();
        Web = new WebClient(server.WebPort, folder.FullName);
    }

    /// <summary>
    /// Leaves the folder alone, so that Start can continue with the same data.
    /// </summary>
    public async Task Stop()
    {
        Web.Dispose();
        await server.DisposeAsync();
    }

    /// <summary>
    /// The World does not keep track of the client, so the caller has to dispose it.
    /// </summary>
    public Client Connect() => new(server.Port);

    /// <summary>A client whose account is new.</summary>
    public async Task<(Client Client, AuthRsp Answer)> Join(string account) =>
        await SignIn(await Web.GetToken("User.register", account));

    public async Task<(Client Client, AuthRsp Answer)> SignIn(string token)
    {
        var client = Connect();
        return (client, await client.Ask<AuthRsp>(new AuthReq { token = token }));
    }

    public async ValueTask DisposeAsync()
    {
        await Stop();
        folder.Delete(recursive: true);
    }
}

sealed class ForwardClock : TimeProvider
{
    /// <summary>
    /// Moves the UTC time but not timestamps or timers. The offset survives a restart, because the
    /// clock belongs to the World.
    /// </summary>
    public TimeSpan Ahead { get; set; }

    public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + Ahead;
}
