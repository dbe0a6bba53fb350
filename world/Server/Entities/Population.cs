using System.Numerics;

namespace Vorn.Server;

/// <summary>Puts the monsters, herbs, totem and bots on a new map, and gives each creature its brain.</summary>
sealed class Population(WorldFile world, Uids uids, BrainFactory brains, Settings settings, Random random)
{
    /// <summary>Bots stop within this distance of a landmark, so that they rarely stand on each other or on an NPC.</summary>
    const float LandmarkRadius = 2.5f;

    static readonly BotKind[] botKinds =
    [
        new("Stormrider", "萧长风", Career: 1, Sex: 1, Level: 112, Outfit.Of(1), BotTrade.Traveller,
            Renown: new(Guild.AzureCloud, GuildJob: 2, TitleId: 1, HonorId: 1001)),
        new("Willowsong", "苏晚晴", Career: 2, Sex: 2, Level: 9, Outfit.Of(2), BotTrade.Hunter, HomePoint: 1,
            Renown: new(Guild.RainPavilion)),
        new("Ravenfang", "独孤墨", Career: 1, Sex: 1, Level: 6, Outfit.Bandit, BotTrade.Bandit, HomePoint: 6),
    ];

    public void Fill(MapInstance map, int realm)
    {
        foreach (var spawn in map.Data.Nodes.Spawns)
        {
            var delay = world.Monsters[spawn.MonsterId].Rule.Respawn;
            for (var i = 0; i < spawn.Count; i++) map.Ticking += new Spawner(() => SpawnMonster(map, spawn), delay).Tick;
        }
        foreach (var node in map.Data.Nodes.Herbs) map.Ticking += new Spawner(() => new Herb(uids.Next(), map, node)).Tick;
        if (!map.Data.IsOutdoor) return;
        if (Array.Find(map.Data.Nodes.Points, static point => point.Id == Totem.PointId) is { } totemPoint)
            map.Add(new Totem(uids.Next(), map, totemPoint));
        for (var i = 0; i < settings.Bots; i++) map.Add(CreateBot(map, botKinds[i % botKinds.Length], realm));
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

    Bot CreateBot(MapInstance map, BotKind kind, int realm)
    {
        var nodes = map.Data.Nodes;
        var home = Array.Find(nodes.Points, point => point.Id == kind.HomePoint);
        var trade = home is null ? BotTrade.Traveller : kind.Trade;
        MapPoint[] landmarks =
            home is null ? [.. nodes.BornPoints, .. nodes.Points, .. nodes.Npcs.Select(static npc => npc.MeetingPoint)] : [home];
        var uid = uids.Next();
        // A negative role id is never that of a stored role.
        var role = new Role(-uid, Account: 0, kind.EnglishName, kind.Career, kind.Sex, Created: default, realm, kind.Level);
        var start = new MapPoint(0, PickGoal(), random.Next(360));
        var bot = new Bot(uid, map, start, role, world.Careers[kind.Career], kind.ChineseName)
        {
            Outfit = kind.Outfit,
            Renown = kind.Renown,
            Home = (home ?? start).Position,
            IsOutlaw = trade == BotTrade.Bandit,
            Mode = trade == BotTrade.Bandit ? FightMode.All : FightMode.Peace,
        };
        if (settings.CreaturesWander) bot.Brain = brains.ForBot(bot, trade, PickGoal);
        return bot;

        Vector3 PickGoal() => map.Ground.RandomPoint(landmarks[random.Next(landmarks.Length)].Position, LandmarkRadius, random);
    }

    /// <param name="HomePoint">The id of a point node. On a map without that node, the bot is a traveller.</param>
    sealed record BotKind(
        string EnglishName, string ChineseName, int Career, int Sex, int Level, Outfit Outfit, BotTrade Trade,
        int HomePoint = 0, Renown? Renown = null);
}
