using CusProtobuf;

namespace Vorn.Server;

/// <param name="Career">The character class, 1 for a swordsman or 2 for a caster.</param>
/// <param name="Sex">1 for male, 2 for female.</param>
sealed record Role(
    long Id, long Account, string Name, int Career, int Sex, DateTimeOffset Created,
    int Realm = Realms.First, int Level = 1, long Exp = 0)
{
    int CreateTime => (int)Created.ToUnixTimeSeconds();

    public AuthRoleInfo ToEntry() => new()
    {
        id = Id,
        nick = Name,
        level = Level,
        career = Career,
        sex = Sex,
        createTime = CreateTime,
        targetServer = Realm,
        avatar = Outfit.Of(Career).ToAvatar(),
    };

    public RoleInitRsp ToInit() => new()
    {
        id = Id,
        nick = Name,
        level = Level,
        exp = Exp,
        roleType = Career,
        sex = Sex,
        createTime = CreateTime,
        nickName = "",
    };
}
