/*
 * Answers each request with the same fixed guilds, worded in the player's language and independent
 * of the player's realm.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Lists the leading guilds, whose masters the client shows as statues.</summary>
static class Worship
{
    const int MasterLevel = 30;

    /// <summary>
    /// The order is the ranking: the guild at index 0 is sent as rank 1.
    /// </summary>
    static readonly Guild[] ranking = [Guild.AzureCloud, Guild.RainPavilion];

    public static void Register(Routes routes) => routes.On<WorshipGuildListReq>(static (Player player, WorshipGuildListReq _) =>
    {
        var response = new WorshipGuildListRsp();
        response.guildList.AddRange(ranking.Select((guild, index) => Describe(guild, index + 1, player.Language)));
        player.Send(response);
    });

    /// <summary>
    /// The masters have no stored role, so their ids are the negated guild ids, such as -2 for
    /// guild 2, which keeps them distinct. The server name is the first realm's for every player.
    /// </summary>
    static PWorshipGuild Describe(Guild guild, int rank, Language language) => new()
    {
        guildId = guild.Id,
        guildName = guild.Name.In(language),
        signature = guild.Motto.In(language),
        rank = rank,
        serverName = Realms.NameOf(Realms.First).In(language),
        ownerInfo = new PWorshipPlayer
        {
            playerId = -guild.Id,
            playerName = guild.Master.In(language),
            roleType = guild.MasterCareer,
            level = MasterLevel,
            avatar = Outfit.Of(guild.MasterCareer).ToAvatar(),
        },
    };
}
