using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Who dealt or received the damage, seen from the local player.</summary>
public enum EFlyNumType
{
    DamageCast,
    DamageReceive,
    DamageFollowerCast,
    Max,
}

public enum EHurtType
{
    Normal,
    knocking,
    dodge,
    invincible,
    Absorb,
    Combo,
    Force,
    Immunity,
}

/// <summary>One damage number to show over an actor.</summary>
/// <param name="dir">From the local player to the actor.</param>
public readonly record struct FlyNumRequest(Actor actor, EFlyNumType flyNumType, EHurtType damageType, long num, Vector3 dir);
