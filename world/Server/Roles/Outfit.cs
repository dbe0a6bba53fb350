using CusProtobuf;

namespace Vorn.Server;

/// <summary>What a character wears, as item ids. The client's scripts know each item's model.</summary>
sealed record Outfit(int Cloth, int Head, int Weapon)
{
    static readonly Outfit[] byCareer = [new(4001, 4101, 1001), new(4002, 4102, 1004)];

    public static Outfit Bandit { get; } = new(4004, 4104, 1006);

    public static Outfit Of(int career) => byCareer[career - 1];

    public PAvatar ToAvatar() => new() { cloth = Cloth, head = Head, mainHand = Weapon };
}
