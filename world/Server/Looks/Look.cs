using System.Collections.Immutable;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>What a worn item can set. Content/looks/README.md explains the values.</summary>
enum LookProperty
{
    Cloth,
    Head,
    Weapon,
    Glow,
    Shimmer,
    Wing,
    Footprints,
    Ornament,
    Medal,
    Title,
    Honor,
    Mount,
    Morph,
    Costume,
    Follower,
    Pet,
    Pet2,
    Baby,
    Escort,
    Dragon,
    FollowerHalo,
    BabyHalo,
}

/// <summary>All that a character wears and is accompanied by. Immutable; 0 is none.</summary>
sealed class Look(ImmutableDictionary<LookProperty, int> values)
{
    public int this[LookProperty property] => values.GetValueOrDefault(property);

    /// <summary>A morph or a costume has no mount.</summary>
    public bool CanRide => this[LookProperty.Mount] != 0 && this[LookProperty.Morph] == 0 && this[LookProperty.Costume] == 0;

    public static Look Of(Outfit outfit) => new Look([])
        .With(LookProperty.Cloth, outfit.Cloth).With(LookProperty.Head, outfit.Head).With(LookProperty.Weapon, outfit.Weapon);

    public Look With(LookProperty property, int value) => new(values.SetItem(property, value));

    public PAvatar ToAvatar() => new()
    {
        cloth = this[LookProperty.Cloth],
        head = this[LookProperty.Head],
        mainHand = this[LookProperty.Weapon],
        wing = this[LookProperty.Wing],
        footmark = this[LookProperty.Footprints],
    };

    /// <summary>Sets every property, so that clients learn what was taken off. They act only on those that differ.</summary>
    public void Describe(PFighterProp fighter, PPlayerProp player, bool isRiding)
    {
        fighter.mountId = isRiding ? this[LookProperty.Mount] : -1;
        // Clients ignore a glow of -1.
        fighter.fowingLightId = this[LookProperty.Glow];
        fighter.flowLightId = OrNone(LookProperty.Shimmer);
        fighter.fantasyId = OrNone(LookProperty.Ornament);
        fighter.honorBadge = OrNone(LookProperty.Medal);
        fighter.morph = this[LookProperty.Morph];
        fighter.followerId = OrNone(LookProperty.Follower);
        fighter.babyId = OrNone(LookProperty.Baby);
        fighter.escortId = OrNone(LookProperty.Escort);
        fighter.followerHalo = OrNone(LookProperty.FollowerHalo);
        fighter.demonKidHalo = OrNone(LookProperty.BabyHalo);

        player.Guardian = this[LookProperty.Pet];
        player.Guardian2 = this[LookProperty.Pet2];
        player.titleId = this[LookProperty.Title];
        player.honorId = this[LookProperty.Honor];
        player.avatar = ToAvatar();
    }

    int OrNone(LookProperty property) => this[property] is not 0 and var id ? id : -1;
}
