using CusProtobuf;
using Microsoft.AspNetCore.Builder;
using Microsoft.Extensions.Hosting;

namespace Vorn.Server;

/// <summary>The server's composition root. Register a new game feature in the constructor.</summary>
sealed class GameServer : IAsyncDisposable
{
    readonly Settings settings;
    readonly Journal journal;
    readonly WorldThread world;
    readonly BackEnd backEnd;
    readonly Listener listener;
    WebApplication? web;

    /// <exception cref="IOException">The data folder can't be used.</exception>
    public GameServer(Settings settings, TimeProvider time, Random random, Action<string> log)
    {
        this.settings = settings;
        DataFolder.Create(settings.Folder);
        journal = new Journal(settings.Folder, log);
        world = new WorldThread(time, log);
        backEnd = new BackEnd(DataFolder.WebKey(settings.Folder), log);
        _ = new StartUp(backEnd, log);
        backEnd.On("Server.list", _ => ApiResponse.Success(Realms.List("127.0.0.1", Port)));
        if (settings.Content != null) _ = new ContentVersions(backEnd, settings.Content, () => $"http://127.0.0.1:{WebPort}");

        var routes = new Routes(log);
        listener = new Listener(world, routes, settings, time, log);

        _ = new UserReports(backEnd, Path.Combine(settings.Folder, "letters"), settings.ReportQuota, log);
        _ = new PhoneCodes(backEnd, world, settings.Folder, time);
        var accounts = new Accounts(backEnd, journal, world, settings, time);
        var roles = new Roles(routes, journal, time, random);
        var sessions = new Sessions(routes, accounts, roles, settings, time);
        var entrance = new Entrance(routes, sessions, roles, settings, time);
        _ = new Bags(routes, journal, entrance, sessions);
        _ = new Rankings(routes, roles);
        _ = new Chat(routes, entrance, sessions, time);

        listener.Ended += sessions.Detach;
        world.Every(TimeSpan.FromSeconds(10), sessions.EndExpired);
    }

    public int Port { get; private set; }

    public int WebPort { get; private set; }

    /// <exception cref="IOException">The web port is taken.</exception>
    /// <exception cref="System.Net.Sockets.SocketException">The game port is taken.</exception>
    public async Task Start()
    {
        web = await WebServer.Start(backEnd, settings);
        WebPort = new Uri(web.Urls.Single()).Port;
        Port = listener.Start();
    }

    /// <summary>Notifies the clients and shuts down, which takes up to about two seconds.</summary>
    public async ValueTask DisposeAsync()
    {
        await listener.Stop(new ServerStopRsp());
        if (web != null)
        {
            await web.StopAsync(TimeSpan.FromSeconds(1));
            await web.DisposeAsync();
        }
        world.Dispose();
        journal.Dispose();
    }
}
