using System.Numerics;

namespace Vorn.Server;

/// <summary>
/// The chat command "/bots": twelve bots in different looks gather around the caller and stroll there. That is more than a client
/// shows at once. A map has one parade at a time; repeating the command ends it.
/// </summary>
sealed class Parade
{
    /// <summary>In seconds.</summary>
    const double Duration = 180;

    /// <summary>In metres: the half axes of the ring, which fits a portrait screen, and how far each bot strolls.</summary>
    const float HalfWidth = 2.5f, HalfDepth = 4.5f, Stroll = 0.8f;

    /// <summary>Clockwise from the north. Clients hide the furthest, so the rarest looks stand in the east and west.</summary>
    static readonly BotKind[] guests =
    [
        Guest("Maple", "叶知秋", career: 1, 6001, 6011, 6061),
        Guest("Moonwater", "水见月", career: 2, 6002, 6012, 1003),
        Guest("Starfall", "陆星河", career: 1, 6003, 6022),
        Guest("Redtail", "胡三郎", career: 1, 6051),
        Guest("Nightjar", "夜无声", career: 1, 6002, 6021, 6071),
        Guest("Ember", "凤南枝", career: 2, 6001, 6032),
        Guest("Snowcrane", "白鹤汀", career: 2, 6031, 6011),
        Guest("Pinecone", "松子安", career: 1, 6012, 1002, 6063),
        Guest("Fawn", "鹿呦呦", career: 2, 6041, 6003),
        Guest("Reed", "芦小禾", career: 2, 6052),
        Guest("Highwind", "高临风", career: 1, 6031, 6001),
        Guest("Dewdrop", "露华浓", career: 2, 6061, 6072),
    ];

    readonly Population population;
    readonly Dictionary<MapInstance, (Bot[] Bots, double EndTime)> parades = [];

    public Parade(Chat chat, Population population)
    {
        this.population = population;
        chat.OnCommand("bots", Toggle);
    }

    /// <summary>Ends the parades whose time is up, also on maps without players.</summary>
    public void Tick()
    {
        foreach (var (map, parade) in parades)
        {
            if (map.Now >= parade.EndTime) End(map);
        }
    }

    static BotKind Guest(string english, string chinese, int career, params int[] items) =>
        new(new(english, chinese), career, Sex: career, Level: 8, Outfit.Of(career), BotBehaviour.Traveller, Items: items);

    void Toggle(Player player)
    {
        if (player.Visit is not { IsRunning: true, Map: var map, Character.Position: var center } || End(map)) return;
        parades[map] = ([.. guests.Select(Invite)], map.Now + Duration);

        Bot Invite(BotKind guest, int index)
        {
            var yaw = 360f * index / guests.Length;
            var spot = map.Ground.Slide(center, center + (Vectors.FromYaw(yaw) * new Vector3(HalfWidth, 0, HalfDepth)));
            return population.SpawnVisitor(map, guest, player.Role.Realm, new MapPoint(0, spot, yaw + 180), Stroll);
        }
    }

    bool End(MapInstance map)
    {
        if (!parades.Remove(map, out var parade)) return false;
        foreach (var bot in parade.Bots) map.Remove(bot);
        return true;
    }
}
