/*
 * Builds the map features and joins them, then advances them tick by tick. The constructor creates
 * each feature from those before it and links them through events, so that kills, cleared courses
 * and won duels count towards tasks. From then on work comes in two ways: client messages reach
 * the handlers on the lobby's routes, and Tick moves the occupied maps, saves positions and sends
 * out the changes.
 */
namespace Vorn.Server;

/// <summary>The world that players walk and fight in: composes the features that need maps, and runs their tick.</summary>
sealed class Simulation : IDisposable
{
    /// <summary>
    /// Must stay above HalfTick: static fields are initialized in textual order, so HalfTick would
    /// otherwise be computed from zero.
    /// </summary>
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
        // Experience, Tasks and Fights are properties, so passing one on before it is assigned
        // compiles but hands over null. Keep each assignment above its first use.
        Experience = new Experience(lobby.Database, lobby.Roles, world.Levels);
        Tasks = new Tasks(lobby, world.Tasks, Experience);
        var travel = new Travel(routes, sessions, world, maps, locations, Tasks);
        NodeReports.Register(routes);
        // Needs no field, because the handlers that it registers refer to it.
        _ = new Teleports(routes, travel, locations);
        var movement = new Movement(routes, log);
        Fights = new Fights(routes, travel, movement, world, random, log);
        Population = new Population(world, lobby.Uids, new BrainFactory(Fights.Casting, random), settings, random);
        var kills = new KillRewards(Fights.Damage, Experience, new Drops(routes, lobby.Bags, lobby.Uids, random));
        _ = new Gathering(routes, lobby.Bags, world.Rules);
        var looks = new Looks(lobby, travel, world.Looks);
        _ = new Riding(routes, travel, looks, movement, Fights);
        companions = new Companions(travel, looks, Fights.Casting, world.CompanionAttacks);
        parade = new Parade(lobby.Chat, Population);
        Courses = new Courses(travel, lobby.Bags);
        _ = new Lines(routes, sessions, travel);
        Arena = new Arena(travel, random);
        _ = new CrossServerTravel(routes, travel);

        lobby.Bags.TryBuff = Fights.Buffs.TryApply;
        // Travel has subscribed first, in its constructor, so a resumed client gets its map before
        // its experience.
        sessions.Resumed += Experience.Send;
        Experience.LevelReached += Vip.Announce;
        travel.Started += static character => Vip.Announce(character.Player);
        kills.Credited += (player, monster) => Tasks.Count(player, GoalKind.Kill, (int)monster.Kind.Row.id);
        Courses.Cleared += (player, map) => Tasks.Count(player, GoalKind.Clear, map);
        Arena.Won += player => Tasks.Count(player, GoalKind.Duel);
        maps.Created += Population.Fill;
        lobby.Entrance.Entered += travel.Arrive;
    }

    public Fights Fights { get; }

    public Population Population { get; }

    public Experience Experience { get; }

    public Courses Courses { get; }

    public Tasks Tasks { get; }

    public Arena Arena { get; }

    /// <summary>Advances the maps that have players, stores the result, and only then notifies the clients.</summary>
    public void Tick()
    {
        parade.Tick();
        var visits = sessions.Players.Select(static player => player.Visit).OfType<Visit>()
            .Where(static visit => visit.IsRunning).ToList();
        // Players can share a map. Without Distinct, one with three players would advance three
        // times per tick.
        foreach (var map in visits.Select(static visit => visit.Map).Distinct())
        {
            map.Tick();
            companions.Tick(map);
            Fights.Tick(map);
        }
        locations.Save(visits.Select(static visit => visit.Character));
        foreach (var visit in visits) Tasks.Tick(visit.Character);
        // Skips a visit that has ended during this tick, since its view is closed.
        foreach (var visit in visits) visit.Synchronize();
    }

    public void Dispose() => maps.Dispose();
}
