using System.Numerics;
using Vorn.Engine;
using static Vorn.Core.EPropInstanceType;

namespace Vorn.Core;

/// <summary>
/// The weapons, wings and mount of a previewed model. The Show methods return whether their props are in place; a slot that has
/// been emptied counts as pending for as long as the step has other work.
/// </summary>
sealed class PreviewProps(Vector3 renderActorPos)
{
    readonly WeaponInstance?[] weaponInsArray = new WeaponInstance?[2];
    WingInstance? wingIns;
    RenderRiderInstance? riderIns;

    /// <param name="model">Null while the model is loading.</param>
    public bool ShowRider(in PreviewModelInfo info, SceneObject? model)
    {
        if (info.mountID < 1)
        {
            riderIns?.ChangeProp(0);
            return riderIns?.isLoadEnd(MainRide) ?? true;
        }
        // Without a rider to place it, the mount would appear at the origin of the map.
        if (model == null) return false;
        riderIns ??= new RenderRiderInstance();
        riderIns.Init(MainRide, model, renderActorPos);
        riderIns.ChangeProp(info.mountID);
        riderIns.Update();
        // The update uses the seat of the previous frame, which trails a turning mount and is the origin at first.
        model.Transform.Position = riderIns.ActorPos.Near(Vector3.Zero) ? renderActorPos : riderIns.ActorPos;
        return riderIns.isLoadEnd(MainRide);
    }

    /// <summary>Shows both weapons and the wings.</summary>
    /// <inheritdoc cref="ShowRider"/>
    public bool ShowWeapon(in PreviewModelInfo info, SceneObject? model)
    {
        var wantsNothing = info is { mainWeaponName: null or "", secWeaponName: null or "", wingID: 0 };
        if (model == null) return wantsNothing;
        var hasMain = ShowInHand(MainWeapon, info.mainWeaponName, model);
        var hasSecond = ShowInHand(SecondWeapon, info.secWeaponName, model);
        var hasWing = ShowWing(info.wingID, model);
        return wantsNothing || (hasMain && hasSecond && hasWing);
    }

    /// <summary>Moves the weapons and wings to their bones.</summary>
    public void UpdateWeapon()
    {
        foreach (var weapon in weaponInsArray) weapon?.Update();
        wingIns?.Update();
    }

    /// <summary>Releases all props. The next Show call starts over.</summary>
    public void Destroy()
    {
        foreach (var weapon in weaponInsArray) weapon?.Destroy();
        wingIns?.Destroy();
        riderIns?.Destroy();
        Array.Clear(weaponInsArray);
        wingIns = null;
        riderIns = null;
    }

    bool ShowInHand(EPropInstanceType hand, string? name, SceneObject model)
    {
        ref var weapon = ref weaponInsArray[(int)hand];
        if (weapon == null)
        {
            if (string.IsNullOrEmpty(name)) return true;
            (weapon = new WeaponInstance()).Init(hand, model);
        }
        weapon.ChangeProp(name);
        weapon.Update();
        return weapon.isLoadEnd(hand);
    }

    bool ShowWing(int wingID, SceneObject model)
    {
        if (wingID < 1 && wingIns == null) return true;
        wingIns ??= new WingInstance();
        // On every call: wings that are taken off forget their model.
        wingIns.Init(Wing, model);
        wingIns.ChangeProp(Math.Max(wingID, 0));
        wingIns.Update();
        return wingIns.isLoadEnd(Wing);
    }
}
