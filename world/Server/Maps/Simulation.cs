namespace Vorn.Server;

/// <summary>The world that players walk in: composes the features that need maps, and runs their tick.</summary>
sealed class Simulation : IDisposable
{
    public static readonly TimeSpan TickInterval = TimeSpan.FromMilliseconds(100);

    readonly Sessions sessions;
    readonly MapInstances maps;
    readonly Locations locations;

    public Simulation(
        Routes routes, Sessions sessions, Entrance entrance, WorldFile world, MapInstances maps, Locations locations,
        Action<string> log)
    {
        this.sessions = sessions;
        this.maps = maps;
        this.locations = locations;
        var travel = new Travel(routes, sessions, world, maps, locations);
        _ = new Teleports(routes, travel, locations);
        _ = new Movement(routes, log);
        entrance.Entered += travel.Arrive;
    }

    /// <summary>Advances the maps that have players, stores the result, and only then tells the clients.</summary>
    public void Tick()
    {
        var visits = sessions.Players.Select(static player => player.Visit).OfType<Visit>()
            .Where(static visit => visit.IsRunning).ToList();
        foreach (var map in visits.Select(static visit => visit.Map).Distinct()) map.Tick();
        locations.Save(visits.Select(static visit => visit.Character));
        foreach (var visit in visits) visit.Synchronize();
    }

    public void Dispose() => maps.Dispose();
}
