namespace Vorn.Core;

/// <summary>A fighter in a robot duel, as the scripts describe it.</summary>
public sealed class AvatarData
{
    public int mainHand, offHand, cloth, head, wing, followerId, roleType, sex;

    /// <summary>Combat power.</summary>
    public long ce;

    public string? name;
}
