using System.Numerics;

namespace Vorn.Server;

/// <summary>Puts the monsters and bots on a new map, and gives each its brain.</summary>
sealed class Population(WorldFile world, Uids uids, Settings settings, Random random)
{
    /// <summary>Bots stop within this distance of a landmark, so that they rarely stand on each other or on an NPC.</summary>
    const float LandmarkRadius = 2.5f;

    static readonly BotKind[] botKinds =
    [
        new("Stormrider", "萧长风", Career: 1, Sex: 1, Level: 12, Outfit.Of(1)),
        new("Willowsong", "苏晚晴", Career: 2, Sex: 2, Level: 9, Outfit.Of(2)),
        new("Ravenfang", "独孤墨", Career: 1, Sex: 1, Level: 6, Outfit.Bandit),
    ];

    public void Fill(MapInstance map, int realm)
    {
        foreach (var spawn in map.Data.Nodes.Spawns)
        {
            for (var i = 0; i < spawn.Count; i++) map.Ticking += new Spawner(() => CreateMonster(map, spawn)).Tick;
        }
        if (!map.Data.IsOutdoor) return;
        for (var i = 0; i < settings.Bots; i++) map.Add(CreateBot(map, botKinds[i % botKinds.Length], realm));
    }

    Monster CreateMonster(MapInstance map, Spawn spawn)
    {
        var row = world.Monsters[spawn.MonsterId];
        var start = new MapPoint(spawn.Id, PickGoal(), spawn.Count == 1 ? spawn.FaceAngle : random.Next(360));
        return new Monster(uids.Next(), map, start, row, world.Models[row.model]) { Brain = Wander(PickGoal) };

        Vector3 PickGoal() => map.Ground.RandomPoint(spawn.Position, spawn.Radius, random);
    }

    Bot CreateBot(MapInstance map, BotKind kind, int realm)
    {
        var nodes = map.Data.Nodes;
        MapPoint[] landmarks = [.. nodes.BornPoints, .. nodes.Points, .. nodes.Npcs.Select(static npc => npc.MeetingPoint)];
        var uid = uids.Next();
        // A negative role id is never that of a stored role.
        var role = new Role(-uid, Account: 0, kind.EnglishName, kind.Career, kind.Sex, Created: default, realm, kind.Level);
        var start = new MapPoint(0, PickGoal(), random.Next(360));
        return new Bot(uid, map, start, role, world.Careers[(uint)kind.Career], kind.ChineseName)
        {
            Outfit = kind.Outfit,
            Brain = Wander(PickGoal),
        };

        Vector3 PickGoal() => map.Ground.RandomPoint(landmarks[random.Next(landmarks.Length)].Position, LandmarkRadius, random);
    }

    Wander? Wander(Func<Vector3> pickGoal) => settings.CreaturesWander ? new Wander(pickGoal, random) : null;

    sealed record BotKind(string EnglishName, string ChineseName, int Career, int Sex, int Level, Outfit Outfit);
}
