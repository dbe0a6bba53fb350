using System.Numerics;

namespace Vorn.Server;

/// <summary>Puts the monsters, herbs, totem and bots on a new map, and gives each creature its brain.</summary>
sealed class Population(WorldFile world, Uids uids, BrainFactory brains, Settings settings, Random random)
{
    /// <summary>Bots stop within this distance of a landmark, so that they rarely stand on each other or on an NPC.</summary>
    const float LandmarkRadius = 2.5f;

    static readonly BotKind[] botKinds =
    [
        new(new("Stormrider", "萧长风"), Career: 1, Sex: 1, Level: 112, Outfit.Of(1), BotBehaviour.Traveller,
            Membership: new(Guild.AzureCloud, GuildJob: 2),
            Items: [6002, 6022, 6031, 6041, 6071, 6072, 6081, 6082, 6101, 6111, 6112, 6121, 6131]),
        new(new("Willowsong", "苏晚晴"), Career: 2, Sex: 2, Level: 9, Outfit.Of(2), BotBehaviour.Hunter, HomePoint: 1,
            Membership: new(Guild.RainPavilion)),
        new(new("Ravenfang", "独孤墨"), Career: 1, Sex: 1, Level: 6, Outfit.Bandit, BotBehaviour.Bandit, HomePoint: 6),
    ];

    /// <summary>The bots of the cross-server map: one of each realm, in the order of the realms.</summary>
    static readonly BotKind[] guestKinds =
    [
        new(new("Frostpine", "叶寒松"), Career: 1, Sex: 1, Level: 14, Outfit.Of(1), BotBehaviour.Traveller, HomePoint: 1,
            Items: [6011]),
        new(new("Seafoam", "江听澜"), Career: 2, Sex: 2, Level: 31, Outfit.Of(2), BotBehaviour.Traveller, HomePoint: 2,
            Items: [6002]),
        new(new("Stonestep", "石千里"), Career: 1, Sex: 1, Level: 47, Outfit.Of(1), BotBehaviour.Traveller, HomePoint: 3,
            Items: [6001]),
        new(new("Dawnfeather", "云初晓"), Career: 2, Sex: 2, Level: 68, Outfit.Of(2), BotBehaviour.Traveller, HomePoint: 4,
            Items: [6003, 6012, 6032]),
    ];

    public void Fill(MapInstance map)
    {
        foreach (var spawn in map.Data.Nodes.Spawns)
        {
            // What is slain on a course stays dead.
            var delay = map.Data.Phases is [] ? world.Monsters[spawn.MonsterId].Rule.Respawn : float.PositiveInfinity;
            for (var i = 0; i < spawn.Count; i++) map.Ticking += new Spawner(() => SpawnMonster(map, spawn), delay).Tick;
        }
        foreach (var node in map.Data.Nodes.Herbs) map.Ticking += new Spawner(() => new Herb(uids.Next(), map, node)).Tick;
        foreach (var node in map.Data.Nodes.Snares) map.Add(new Snare(uids.Next(), map, node));
        if (map.Data.IsCrossServer)
            foreach (var (i, kind) in guestKinds.Index()) map.Add(CreateResident(map, kind, Realms.First + i));
        if (!map.Data.IsOutdoor || map.Data.IsCrossServer) return;
        if (Array.Find(map.Data.Nodes.Points, static point => point.Id == Totem.PointId) is { } totemPoint)
            map.Add(new Totem(uids.Next(), map, totemPoint));
        if (map.Line != Lines.First) return;
        for (var i = 0; i < settings.Bots; i++) map.Add(CreateResident(map, botKinds[i % botKinds.Length], map.Realm));
    }

    /// <summary>Adds one monster somewhere in the spawn's circle. Nothing replaces it when it dies.</summary>
    public Monster SpawnMonster(MapInstance map, Spawn spawn)
    {
        var start = new MapPoint(spawn.Id, PickGoal(), spawn.Count == 1 ? spawn.FaceAngle : random.Next(360));
        var monster = new Monster(uids.Next(), map, start, world.Monsters[spawn.MonsterId]);
        if (settings.CreaturesWander) monster.Brain = brains.ForMonster(monster, PickGoal);
        map.Add(monster);
        return monster;

        Vector3 PickGoal() => map.Ground.RandomPoint(spawn.Position, spawn.Radius, random);
    }

    /// <summary>Adds a bot that strolls within a radius of its start until the caller removes it.</summary>
    public Bot SpawnVisitor(MapInstance map, BotKind kind, int realm, MapPoint start, float radius)
    {
        var home = start.Position;
        var bot = CreateBot(map, kind, realm, start, home, () => map.Ground.RandomPoint(home, radius, random));
        map.Add(bot);
        return bot;
    }

    Bot CreateResident(MapInstance map, BotKind kind, int realm)
    {
        var nodes = map.Data.Nodes;
        var home = Array.Find(nodes.Points, point => point.Id == kind.HomePoint);
        MapPoint[] landmarks =
            home is null ? [.. nodes.BornPoints, .. nodes.Points, .. nodes.Npcs.Select(static npc => npc.MeetingPoint)] : [home];
        var start = new MapPoint(0, PickGoal(), random.Next(360));
        if (home is null) kind = kind with { Behaviour = BotBehaviour.Traveller };
        return CreateBot(map, kind, realm, start, (home ?? start).Position, PickGoal);

        Vector3 PickGoal() => map.Ground.RandomPoint(landmarks[random.Next(landmarks.Length)].Position, LandmarkRadius, random);
    }

    Bot CreateBot(MapInstance map, BotKind kind, int realm, MapPoint start, Vector3 home, Func<Vector3> pickGoal)
    {
        var uid = uids.Next();
        // A negative role id is never that of a stored role.
        var role = new Role(-uid, Account: 0, kind.Name.English, kind.Career, kind.Sex, Created: default, realm, kind.Level);
        var bot = new Bot(uid, map, start, role, world.Careers[kind.Career], kind.Name)
        {
            Look = world.Looks.Dress(kind.Outfit, kind.Career, kind.Items ?? []),
            Membership = kind.Membership,
            Home = home,
            IsOutlaw = kind.Behaviour == BotBehaviour.Bandit,
            Mode = kind.Behaviour == BotBehaviour.Bandit ? FightMode.All : FightMode.Peace,
        };
        if (settings.CreaturesWander) bot.Brain = brains.ForBot(bot, kind.Behaviour, pickGoal);
        return bot;
    }
}
