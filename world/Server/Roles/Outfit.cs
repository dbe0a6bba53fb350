using CusProtobuf;

namespace Vorn.Server;

/// <summary>What a character wears, as item ids. The client's scripts know each item's model.</summary>
sealed record Outfit(int Cloth, int Head, int Weapon)
{
    static readonly Outfit[] byCareer =
    [
        new(Cloth: 4001, Head: 4101, Weapon: 1001),
        new(Cloth: 4002, Head: 4102, Weapon: 1004),
    ];

    public static Outfit Bandit { get; } = new(Cloth: 4004, Head: 4104, Weapon: 1006);

    public static Outfit Of(int career) => byCareer[career - 1];

    public PAvatar ToAvatar() => new() { cloth = Cloth, head = Head, mainHand = Weapon };
}
