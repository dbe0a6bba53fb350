using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: steers an actor's mount.</summary>
public sealed class RiderInstance : PropInstance
{
    public bool IsRiderCreate => false;

    public void ChangeProp(int riderID) { }

    public Vector3 GetActorOnRiderPos() => Vector3.Zero;

    public Quaternion GetActorOnRiderRotation() => Quaternion.Identity;
}
