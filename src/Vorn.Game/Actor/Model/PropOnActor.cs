/*
 * Keeps no state: prop changes are accepted and dropped, so the queries return the same constants
 * whatever was requested before.
 */
using System.Numerics;

namespace Vorn.Core;

public enum EPropInstanceType
{
    MainWeapon,
    SecondWeapon,
    MainRide,
    Wing,
}

/// <summary>Stand-in: an actor's weapons, mount and wings.</summary>
public sealed class PropOnActor
{
    public bool IsRiderCreate => false;

    public bool IsWingCreate => false;

    public void ChangePorp(EPropInstanceType propType, string? resName) { } // sic

    public void ChangePorp(EPropInstanceType propType, int resID) { }

    public void Update() { }

    public Vector3 GetActorOnRiderPos() => Vector3.Zero;

    /// <summary>
    /// Identity leaves a combined rotation unchanged, whereas a default quaternion is all zeros and
    /// represents no rotation.
    /// </summary>
    public Quaternion GetActorOnRiderRotation() => Quaternion.Identity;
}
