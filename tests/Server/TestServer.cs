/*
 * Runs a GameServer behind real sockets, for tests that need the network and the web back end.
 * Start is the way to get an instance: it makes the folder, starts the server and then creates the
 * WebClient, which needs the server's port and the key in that folder. Register and Play get a
 * token from the web side and pass it to SignIn, which presents it on a new game connection.
 * DisposeAsync takes everything down in the reverse direction.
 */
using System.Collections.Concurrent;
using CusProtobuf;

namespace Vorn.Server.Tests;

/// <summary>An in-process server on free ports, with a temporary data folder, an adjustable clock and its clients.</summary>
sealed class TestServer : IAsyncDisposable
{
    readonly DirectoryInfo folder;
    readonly GameServer server;
    readonly List<Client> clients = [];

    TestServer(DirectoryInfo folder, Settings settings)
    {
        this.folder = folder;
        server = new GameServer(settings, Clock, new Random(1), Log.Enqueue);
    }

    public OffsetClock Clock { get; } = new();

    public string Folder => folder.FullName;

    public ConcurrentQueue<string> Log { get; } = [];

    public int WebPort => server.WebPort;

    public int GamePort => server.Port;

    public WebClient Web { get; private set; } = null!;

    /// <summary>
    /// The change receives settings that already name the temporary folder. It must keep that
    /// folder, because the WebClient reads the key from it and DisposeAsync deletes it.
    /// </summary>
    public static async Task<TestServer> Start(Func<Settings, Settings>? change = null)
    {
        var folder = Directory.CreateTempSubdirectory("vorn-server-");
        var settings = new Settings { Folder = folder.FullName, PasswordRounds = 1 };
        var started = new TestServer(folder, change?.Invoke(settings) ?? settings);
        await started.server.Start();
        started.Web = new WebClient(started.server.WebPort, folder.FullName);
        return started;
    }

    /// <summary>
    /// Remembers the client so that DisposeAsync can close it; tests need not do so.
    /// </summary>
    public Client Connect()
    {
        var client = new Client(server.Port);
        clients.Add(client);
        return client;
    }

    /// <summary>Registers a new account and signs in with it.</summary>
    public async Task<(Client Client, AuthRsp Response)> Register(string account) =>
        await SignIn(await Web.GetToken("User.register", account));

    /// <summary>
    /// Does not check the response, so a refused token comes back as an ordinary AuthRsp for the
    /// test to examine.
    /// </summary>
    public async Task<(Client Client, AuthRsp Response)> SignIn(string token, int realm = 0)
    {
        var client = Connect();
        return (client, await client.Request<AuthRsp>(new AuthReq { token = token, entryId = realm }));
    }

    /// <summary>Registers a new account, creates a role and enters the game.</summary>
    public async Task<Client> Play(string account, string nick, int realm = 1)
    {
        var (client, _) = await SignIn(await Web.GetToken("User.register", account), realm);
        var created = await client.Request<CreateRoleRsp>(new CreateRoleReq { nick = nick, roleType = 1, sex = 1 });
        await client.Enter(created.roleId);
        return client;
    }

    public async ValueTask DisposeAsync()
    {
        // Clients go before the server they talk to, and the folder goes last, when the server no
        // longer uses its files.
        clients.ForEach(client => client.Dispose());
        Web.Dispose();
        await server.DisposeAsync();
        folder.Delete(recursive: true);
    }
}

sealed class OffsetClock : TimeProvider
{
    /// <summary>
    /// Shifts the UTC time only. Timestamps and timers still come from the base class and run at
    /// their normal pace, so a jump does not make a pending timer fire. Assigning replaces the
    /// earlier offset and does not add to it.
    /// </summary>
    public TimeSpan Ahead { get; set; }

    public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + Ahead;
}
