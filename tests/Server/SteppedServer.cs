namespace Vorn.Server.Tests;

/// <summary>
/// The server without sockets or timers: it acts only when the test delivers a message or lets it catch up with the test's
/// clock, so a run is repeatable. Exceptions reach the test. The World tests compile this file too.
/// </summary>
sealed class SteppedServer : IDisposable
{
    readonly TimeProvider time;
    readonly long start;
    long ticks;

    public SteppedServer(Settings settings, TimeProvider time, int seed = 1)
    {
        this.time = time;
        start = time.GetTimestamp();
        Core = new ServerCore(settings with { PasswordRounds = 1 }, time, new Random(seed), Log.Add, static () => (1, 80));
    }

    public ServerCore Core { get; }

    public List<string> Log { get; } = [];

    /// <summary>Returns the server's side of the player with this role name.</summary>
    public Player Player(string name) => Core.Sessions.Players.Single(player => player.Role.Name == name);

    public void Deliver(Connection from, Packet packet) => Core.Routes.Find(from, packet)?.Invoke();

    /// <summary>Runs the ticks that are due.</summary>
    public void CatchUp()
    {
        for (; time.GetElapsedTime(start) >= Simulation.TickInterval * (ticks + 1); ticks++) Core.Tick();
    }

    public void Dispose() => Core.Dispose();
}
