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
    public void ChangePorp(EPropInstanceType propType, string? resName) { } // sic

    public void ChangePorp(EPropInstanceType propType, int resID) { }

    public void Update() { }
}
