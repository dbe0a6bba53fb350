using CusProtobuf;
using Microsoft.AspNetCore.Builder;
using Microsoft.Extensions.Hosting;

namespace Vorn.Server;

/// <summary>Hosts the game on loopback sockets, and ticks it in real time.</summary>
sealed class GameServer : IAsyncDisposable
{
    /// <summary>Clients can cause lines as fast as they send, which would fill the disk. Further lines are dropped.</summary>
    const int LogLinesPerSecond = 10, LogBurst = 1000;

    readonly Settings settings;
    readonly ServerCore core;
    readonly Listener listener;
    readonly PeriodicTimer timer;
    Task ticking = Task.CompletedTask;
    WebApplication? web;

    /// <exception cref="IOException">The data folder or the world file can't be used.</exception>
    public GameServer(Settings settings, TimeProvider time, Random random, Action<string> log)
    {
        this.settings = settings;
        var logLimit = new RateLimiter(time, LogLinesPerSecond, LogBurst);
        core = new ServerCore(settings, time, random, Log, () => (Port, WebPort));
        listener = new Listener(core.Thread, core.Routes, settings, time, Log);
        listener.Ended += core.Sessions.Detach;
        timer = new PeriodicTimer(Simulation.TickInterval, time);

        void Log(string line)
        {
            lock (logLimit)
            {
                if (logLimit.TryNext()) log(line);
            }
        }
    }

    public int Port { get; private set; }

    public int WebPort { get; private set; }

    /// <exception cref="IOException">The web port is taken.</exception>
    /// <exception cref="System.Net.Sockets.SocketException">The game port is taken.</exception>
    public async Task Start()
    {
        web = await WebServer.Start(core.BackEnd, settings);
        WebPort = new Uri(web.Urls.Single()).Port;
        Port = listener.Start();
        ticking = KeepTicking();
    }

    /// <summary>Notifies the clients and shuts down, which takes up to about two seconds.</summary>
    public async ValueTask DisposeAsync()
    {
        timer.Dispose();
        await ticking;
        await listener.Stop(new ServerStopRsp());
        if (web != null)
        {
            await web.StopAsync(TimeSpan.FromSeconds(1));
            await web.DisposeAsync();
        }
        core.Dispose();
    }

    async Task KeepTicking()
    {
        while (await timer.WaitForNextTickAsync()) await core.Thread.Run(core.Tick);
    }
}
