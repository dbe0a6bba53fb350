namespace Vorn.Server;

/// <summary>One of the sample world's two guilds. Players can't join them.</summary>
sealed record Guild(int Id, Phrase Name, Phrase Motto, Phrase Master, int MasterCareer)
{
    public static Guild AzureCloud { get; } = new(
        1, new("Azure Cloud", "青云门"), new("One blade, a long road", "一剑行万里"), new("Skyward", "云中鹤"), MasterCareer: 1);

    public static Guild RainPavilion { get; } = new(
        2, new("Rain Pavilion", "听雨楼"), new("Listen before you strike", "小楼一夜听春雨"), new("Plumshade", "梅疏影"), MasterCareer: 2);
}

/// <summary>A bot's guild membership, which shows over its head.</summary>
/// <param name="GuildJob">0 for a member, 1 for the master, 2 for an elder.</param>
sealed record Membership(Guild Guild, int GuildJob = 0);
