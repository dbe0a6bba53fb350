using CusProtobuf;

namespace Vorn.Server;

/// <param name="Career">The class of the character, 1 to 4.</param>
/// <param name="Sex">1 or 2.</param>
sealed record Role(long Id, long Account, string Name, int Career, int Sex, DateTimeOffset Created, int Level = 1, long Exp = 0)
{
    int CreateTime => (int)Created.ToUnixTimeSeconds();

    public AuthRoleInfo ToEntry() => new()
    {
        id = Id, nick = Name, level = Level, career = Career, sex = Sex, createTime = CreateTime, targetServer = Roles.ServerId,
    };

    public RoleInitRsp ToInit() => new()
    {
        id = Id, nick = Name, level = Level, exp = Exp, roleType = Career, sex = Sex, createTime = CreateTime, nickName = "",
    };
}
