using CusProtobuf;

namespace Vorn.Server;

/// <param name="Career">The character class, 1 for a swordsman or 2 for a caster.</param>
/// <param name="Sex">1 for male, 2 for female.</param>
sealed record Role(
    long Id, long Account, string Name, int Career, int Sex, DateTimeOffset Created,
    int Realm = Realms.First, int Level = 1, long Exp = 0)
{
    const int PlayerActor = 1;
    const int Health = 1000;

    /// <summary>In units per second.</summary>
    const float Speed = 5;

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

    /// <summary>Returns the role's initial actor state on entering a map.</summary>
    public PActor ToActor(uint uid) => new()
    {
        uid = uid,
        actorType = PlayerActor,
        pos = new PVector3(),
        dir = new PVector3 { z = 1 },
        des = new PVector3(),
        props = new PActorPropSet
        {
            fighterProp = new PFighterProp { hpmax = Health, hp = Health, movespeed = Speed },
            playerProp = new PPlayerProp
            {
                playerId = Id,
                nick = Name,
                level = Level,
                roleType = Career,
                sex = Sex,
                serverId = Realm,
            },
        },
    };
}
