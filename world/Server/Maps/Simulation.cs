namespace Vorn.Server;

/// <summary>The features that exist without maps, and that those on maps build on.</summary>
sealed record Lobby(
    Routes Routes, Database Database, Sessions Sessions, Entrance Entrance, Roles Roles, Bags Bags, Chat Chat, Uids Uids);

/// <summary>The world that players walk and fight in: composes the features that need maps, and runs their tick.</summary>
sealed class Simulation : IDisposable
{
    public static readonly TimeSpan TickInterval = TimeSpan.FromMilliseconds(100);

    /// <summary>In seconds. Added to the time, it makes an event fall due on the tick that is nearest to it.</summary>
    public static readonly double HalfTick = TickInterval.TotalSeconds / 2;

    readonly Sessions sessions;
    readonly MapInstances maps;
    readonly Locations locations;
    readonly Parade parade;
    readonly Companions companions;

    public Simulation(Lobby lobby, WorldFile world, Settings settings, TimeProvider time, Random random, Action<string> log)
    {
        var routes = lobby.Routes;
        sessions = lobby.Sessions;
        maps = new MapInstances(world, time);
        locations = new Locations(lobby.Database, lobby.Roles);
        Experience = new Experience(lobby.Database, lobby.Roles, world.Levels);
        Tasks = new Tasks(lobby, world.Tasks, Experience);
        var travel = new Travel(routes, sessions, world, maps, locations, Tasks);
        NodeReports.Register(routes);
        _ = new Teleports(routes, travel, locations);
        Fights = new Fights(routes, travel, new Movement(routes, log), world, random, log);
        Population = new Population(world, lobby.Uids, new BrainFactory(Fights.Casting, random), settings, random);
        Kills = new KillRewards(Fights.Damage, Experience, new Drops(routes, lobby.Bags, lobby.Uids, random));
        Gathering = new Gathering(routes, lobby.Bags, world.Rules);
        Looks = new Looks(lobby, travel, world.Looks);
        _ = new Riding(routes, travel, Looks, Fights);
        companions = new Companions(travel, Looks, Fights.Casting, world.CompanionAttacks);
        parade = new Parade(lobby.Chat, Population);
        Courses = new Courses(travel, lobby.Bags);
        _ = new Lines(routes, sessions, travel);
        Experience.LevelReached += Vip.Announce;
        travel.Started += static character => Vip.Announce(character.Player);
        Kills.Credited += (player, monster) => Tasks.Count(player, GoalKind.Kill, (int)monster.Kind.Row.id);
        Arena = new Arena(travel, random);
        _ = new Journeys(routes, travel);
        Courses.Cleared += (player, map) => Tasks.Count(player, GoalKind.Clear, map);
        Arena.Won += player => Tasks.Count(player, GoalKind.Duel);
        maps.Created += Population.Fill;
        lobby.Entrance.Entered += travel.Arrive;
    }

    public Fights Fights { get; }

    public Population Population { get; }

    public Looks Looks { get; }

    public Experience Experience { get; }

    public KillRewards Kills { get; }

    public Gathering Gathering { get; }

    public Courses Courses { get; }

    public Tasks Tasks { get; }

    public Arena Arena { get; }

    /// <summary>Advances the maps that have players, stores the result, and only then tells the clients.</summary>
    public void Tick()
    {
        parade.Tick();
        var visits = sessions.Players.Select(static player => player.Visit).OfType<Visit>()
            .Where(static visit => visit.IsRunning).ToList();
        foreach (var map in visits.Select(static visit => visit.Map).Distinct())
        {
            map.Tick();
            companions.Tick(map);
            Fights.Tick(map);
        }
        locations.Save(visits.Select(static visit => visit.Character));
        foreach (var visit in visits) Tasks.Tick(visit.Character);
        foreach (var visit in visits) visit.Synchronize();
    }

    public void Dispose() => maps.Dispose();
}
