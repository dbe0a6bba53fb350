using CusProtobuf;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Core;

/// <summary>The look and the strength of one fighter in a robot duel.</summary>
public sealed class AvatarData
{
    /// <summary>The number of values with which the scripts describe a look. The last one, the sex, may be missing.</summary>
    internal const int LookLength = 8;

    const float NormalAttackSpeed = 10000;

    public int mainHand, offHand, cloth, head, wing, followerId, roleType, sex;

    /// <summary>The combat power, which scales both hit points and damage.</summary>
    public long ce;

    public string? name;

    /// <param name="look">The first fields, in order. Unless it ends with the sex, the role type decides that.</param>
    internal static AvatarData From(ReadOnlySpan<int> look, long ce, string? name) => new()
    {
        mainHand = look[0],
        offHand = look[1],
        cloth = look[2],
        head = look[3],
        wing = look[4],
        followerId = look[5],
        roleType = look[6],
        sex = look.Length == LookLength ? look[7] : look[6] switch { 2 => 2, 4 => 1, _ => 0 },
        ce = ce,
        name = name,
    };

    /// <returns>A pooled message, which the caller recycles.</returns>
    internal PActorPropSet GetPActor(int camp)
    {
        var (avatar, player, fighter) = (Take<PAvatar>(), Take<PPlayerProp>(), Take<PFighterProp>());
        avatar.cloth = cloth;
        avatar.head = head;
        avatar.mainHand = mainHand;
        avatar.offHand = offHand;
        avatar.wing = wing;

        player.roleType = roleType;
        player.avatar = avatar;
        player.nick = name ?? "";
        player.sex = sex;

        fighter.followerId = followerId;
        fighter.camp = camp;
        fighter.atkspeed = NormalAttackSpeed;

        var properties = Take<PActorPropSet>();
        properties.playerProp = player;
        properties.fighterProp = fighter;
        return properties;
    }

    static T Take<T>() where T : Message, new() => (T)ClassLibrary.TryGetInstance(MessageType.Of<T>());
}
