using CusProtobuf;

namespace Vorn.Server;

/// <summary>A role on a map, played by a client or by the server. The career's speeds are in hundredths.</summary>
class Character(uint uid, MapInstance map, MapPoint start, Role role, CharactorBaseInfoECont career)
    : Creature(uid, map, start, career.movespeed / 100f, BaseHealth)
{
    const ulong BaseHealth = 1000;

    public Role Role => role;

    public float RushSpeed => career.autospeed / 100f;

    public Outfit Outfit { get; init; } = Outfit.Of(role.Career);

    protected override ActorKind Kind => ActorKind.Player;

    protected virtual string NameIn(Language language) => role.Name;

    protected override PActorPropSet Properties(Language language)
    {
        var properties = base.Properties(language);
        properties.playerProp = new PPlayerProp
        {
            playerId = role.Id,
            nick = NameIn(language),
            level = role.Level,
            roleType = role.Career,
            sex = role.Sex,
            serverId = role.Realm,
            avatar = Outfit.ToAvatar(),
        };
        return properties;
    }
}
