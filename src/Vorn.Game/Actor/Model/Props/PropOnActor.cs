using System.Numerics;
using static Vorn.Core.EPropInstanceType;

namespace Vorn.Core;

/// <summary>An actor's weapons, mount and wings. Each slot is filled on first use and kept until the model goes.</summary>
public sealed class PropOnActor
{
    readonly PropInstance?[] propInsArray = new PropInstance?[PropInstance.boneNames.Length];
    Actor actor = null!;

    /// <summary>The costume, whose props win over those of the actor's record.</summary>
    ConfigAvatar? configAvatar;

    public bool IsRiderCreate => Rider is { IsRiderCreate: true };

    public bool IsWingCreate => Wings is { IsWingCreate: true };

    RiderInstance? Rider => propInsArray[(int)MainRide] as RiderInstance;

    WingInstance? Wings => propInsArray[(int)Wing] as WingInstance;

    /// <summary>Shows the wings and weapons. The mount follows when the state control synchronises it.</summary>
    public void Init(Actor act, ConfigAvatar? avatar)
    {
        actor = act;
        configAvatar = avatar;
        if ((avatar?.wingId ?? act.ActData.wingID) != 0) act.ChangeWing();
        ChangePorp(MainWeapon, act.ActData.mainHandName);
        ChangePorp(SecondWeapon, act.ActData.offHandName);
    }

    /// <summary>Changes a weapon; other slots are ignored.</summary>
    /// <param name="resName">The record's weapon; if it is empty, the default of the actor's type takes its place.</param>
    public void ChangePorp(EPropInstanceType propType, string? resName) // sic
    {
        if (propType is not (MainWeapon or SecondWeapon)) return;
        var isMain = propType == MainWeapon;
        if (configAvatar is { } costume) resName = isMain ? costume.mainHandName : costume.offHandName;
        // A belongings row that names no weapon means empty hands.
        if (string.IsNullOrEmpty(resName) && !actor.ActData.gotWeapons)
        {
            resName = ActorTable.GetBaseInfoStringByID(actor.TypeID, isMain ? "mainhand" : "offhand");
        }
        Slot<WeaponInstance>(propType).ChangeProp(resName);
    }

    /// <summary>Changes the wings or the mount; other slots are ignored.</summary>
    public void ChangePorp(EPropInstanceType propType, int resID)
    {
        if (propType == Wing) Slot<WingInstance>(Wing).ChangeProp(configAvatar?.wingId ?? resID);
        else if (propType == MainRide) Slot<RiderInstance>(MainRide).ChangeProp(configAvatar?.mountId ?? resID);
    }

    public void ResetFollowTarget()
    {
        foreach (var prop in propInsArray) prop?.ResetParent();
    }

    /// <summary>Call it after the animators have run.</summary>
    public void Update()
    {
        // The mount first: its seat moves the model, whose bones the other props follow.
        var rider = Rider;
        rider?.Update();
        rider?.SeatActor();
        foreach (var prop in propInsArray)
        {
            if (prop != rider) prop?.Update();
        }
    }

    public void OnDestroy()
    {
        foreach (var prop in propInsArray) prop?.Destroy();
        Array.Clear(propInsArray);
        configAvatar = null;
    }

    /// <summary>Returns the seat's position, or zero without a mount.</summary>
    public Vector3 GetActorOnRiderPos() => Rider?.ActorPos ?? Vector3.Zero;

    public Quaternion GetActorOnRiderRotation() => Rider?.ActorRotation ?? Quaternion.Identity;

    public string?[] GetAllWeaponsNames() =>
        [propInsArray[(int)MainWeapon]?.GetResName(), propInsArray[(int)SecondWeapon]?.GetResName()];

    public int GetWingID() => Wings?.WingID ?? 0;

    T Slot<T>(EPropInstanceType type) where T : PropInstance, new()
    {
        if (propInsArray[(int)type] is T filled) return filled;
        var prop = new T();
        propInsArray[(int)type] = prop;
        prop.Init(type, actor);
        return prop;
    }
}
