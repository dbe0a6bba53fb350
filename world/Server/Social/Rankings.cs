/*
 * Answers leaderboard requests by merging the realm's stored roles with bots in the player's
 * language, then sorting and cutting the list. Bots are built once per instance and serve all
 * realms, while roles are read again for each request. Both get their combat power from one
 * formula.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Leaderboards. Generated entries are mixed in with real roles, so that no realm looks empty.</summary>
sealed class Rankings
{
    const int ByLevel = 1, ByStrength = 2;
    const int MaxEntries = 100;
    /// <summary>
    /// Exceeds MaxEntries, so bots alone can fill a list and a role must outrank enough of them to
    /// appear.
    /// </summary>
    const int BotCount = 120;

    readonly Roles roles;
    readonly List<RankMember> chineseBots = CreateBots(Language.Chinese), englishBots = CreateBots(Language.English);

    public Rankings(Routes routes, Roles roles)
    {
        this.roles = roles;
        routes.On<GetRankReq>(SendRanking);
    }

    /// <summary>Returns a role's combat power.</summary>
    public static long Strength(string name, int level) => (level * 137L) + (name.Sum(static character => character) % 400);

    void SendRanking(Player player, GetRankReq message)
    {
        var response = new GetRankRsp { rankType = message.rankType };
        var players = roles.InRealm(player.Session.Realm).Select(role => Describe(role.Id, role.Name, role.Career, role.Level));
        var all = (player.Language == Language.English ? englishBots : chineseBots).Concat(players);
        // A name adds at most 399 to ce and a level 137, so by strength a role can beat one two
        // levels higher (274), but not three (411). Unknown types get an empty list.
        var ordered = message.rankType switch
        {
            ByLevel => all.OrderByDescending(member => member.level).ThenByDescending(member => member.ce),
            ByStrength => all.OrderByDescending(member => member.ce),
            _ => Enumerable.Empty<RankMember>(),
        };
        response.mList.AddRange(ordered.Take(MaxEntries));
        player.Send(response);
    }

    static List<RankMember> CreateBots(Language language)
    {
        // A fixed seed keeps the generated entries the same across restarts.
        var random = new Random(1);
        var names = new HashSet<string>();
        while (names.Count < BotCount) names.Add(RoleNames.Suggest(random, 0, language, names.Contains));
        // All bots share the id -1. Levels run from 1 to 99, as the upper bound is exclusive.
        return [.. names.Select(name => Describe(-1, name, random.Next(Roles.Careers) + 1, random.Next(1, 100)))];
    }

    static RankMember Describe(long id, string name, int career, int level) => new()
    {
        playerId = id,
        nick = name,
        roleType = career,
        level = level,
        ce = Strength(name, level),
    };
}
