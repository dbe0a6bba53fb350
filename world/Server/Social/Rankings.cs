using CusProtobuf;

namespace Vorn.Server;

/// <summary>Who is ahead. Beside the roles of players there are some that nobody plays, so that no realm looks empty.</summary>
sealed class Rankings
{
    const int ByLevel = 1, ByStrength = 2;
    const int Longest = 100;
    const int Residents = 120;

    readonly Roles roles;
    readonly List<RankMember> residents;

    public Rankings(Routes routes, Roles roles)
    {
        this.roles = roles;
        // Always the same ones.
        var random = new Random(1);
        var names = new HashSet<string>();
        while (names.Count < Residents) names.Add(RoleNames.Suggest(random, 0, names.Contains));
        residents = [.. names.Select(name => Describe(-1, name, random.Next(1, 5), random.Next(1, 100)))];
        routes.On<GetRankReq>(Answer);
    }

    void Answer(Player player, GetRankReq message)
    {
        var answer = new GetRankRsp { rankType = message.rankType };
        var players = roles.InRealm(player.Session.Realm).Select(role => Describe(role.Id, role.Name, role.Career, role.Level));
        var all = residents.Concat(players);
        var ordered = message.rankType switch
        {
            ByLevel => all.OrderByDescending(member => member.level).ThenByDescending(member => member.ce),
            ByStrength => all.OrderByDescending(member => member.ce),
            _ => Enumerable.Empty<RankMember>(),
        };
        answer.mList.AddRange(ordered.Take(Longest));
        player.Send(answer);
    }

    static RankMember Describe(long id, string name, int career, int level) => new()
    {
        playerId = id, nick = name, roleType = career, level = level, ce = (level * 137L) + (name.Sum(character => character) % 400),
    };
}
