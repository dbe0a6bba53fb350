using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Brings an actor's model, props and companions in line with its record.</summary>
static class ActorPresentation
{
    /// <summary>Followers stay away from the dungeons of two groups.</summary>
    public static bool AreFollowersAllowed => LevelManager.Instance.DupGroup is not (4103 or 10400);

    public static void SetHidden(Actor actor, bool hidden)
    {
        if (hidden == actor.IsHideModel) return;
        actor.IsHideModel = hidden;
        // "None" is 0 or -1 from the server, and ActorData.initNum if the server never sent the id.
        var data = actor.ActData;
        actor.ChangeBabyState(!hidden && data.BabyId > 0);
        actor.ChangeFollowerState(!hidden && data.FollowerID > 0 && AreFollowersAllowed);
        actor.ChangePet2State(!hidden && data.PetEntityID2 > 0);
        actor.ChangePetState(!hidden && data.PetEntityID > 0);
        // An escort stays visible, but one that was called while its owner was hidden has not been created.
        if (!hidden && data.EscortID > 0 && actor.escort == null) actor.ChangeEscortState(true);
        // A hidden player keeps its old entity.
        actor.ChangeEntity();
        actor.ChangeFootPrintState();
        actor.EntityCreater?.ApplyVisibility();
        actor.ChangePart();
        actor.ChangeWing();
        actor.ChangeRider();
    }

    /// <summary>Allows or forbids models for the actor, its follower and its baby.</summary>
    public static void SetDisplayed(Actor actor, bool show)
    {
        actor.NeedDisplay = show;
        actor.follower?.NeedDisplay = show;
        actor.baby?.NeedDisplay = show;
        // A morph that has ended must not start again: its target is 0, so the next model would fail.
        if (actor.transTask is { targetEntityID: not 0 } morph) morph.state = TransformTask.ETransTaskState.TryTrans;
        // The policy drops the models of companions, but not those of players.
        if (show || !actor.IsOnlinePlayer() || !actor.IsEntityCreated) return;
        ActorManager.Instance.DestroyEntity(actor, saveHud: false, saveAi: true);
        ActorManager.Instance.CreateEntity(actor, actor.IsUnderPlayControl);
    }

    public static void RebuildIfEntityChanged(Actor actor)
    {
        if (actor.IsHideModel || actor.ActData is not OnLinePlayerData player || !player.CheckIfEntityIDChange()) return;
        ActorManager.Instance.DestroyEntity(actor, saveHud: false, saveAi: false);
        ActorManager.Instance.CreateEntity(actor, actor.IsUnderPlayControl);
    }

    public static void ShowParts(Actor actor)
    {
        var data = actor.ActData;
        if (!actor.IsHideModel) actor.EntityCreater?.ChangeModel(data.headName, data.bodyName);
        actor.propOnAct?.ChangePorp(EPropInstanceType.MainWeapon, data.mainHandName);
        actor.propOnAct?.ChangePorp(EPropInstanceType.SecondWeapon, data.offHandName);
    }

    public static void Mount(Actor? actor)
    {
        if (actor is not { ActData.MountID: >= 0 and var mountID }) return;
        actor.IsOnRider = true;
        actor.propOnAct?.ChangePorp(EPropInstanceType.MainRide, mountID);
        actor.IsFlyRider = mountID == Config.flyRiderMountID;
    }

    public static void Dismount(Actor? actor)
    {
        if (actor is not { IsOnRider: true }) return;
        actor.IsOnRider = false;
        actor.propOnAct?.ChangePorp(EPropInstanceType.MainRide, 0);
    }

    /// <summary>Moves the skeleton from a mount's seat back to the model's root.</summary>
    public static void LeaveSeat(Actor? actor)
    {
        if (actor is not { IsEntityCreated: true } || !actor.InnerGO.Exists()) return;
        actor.InnerGO.Transform.LocalPosition = Vector3.Zero;
        actor.InnerGO.Transform.LocalRotation = Quaternion.Identity;
    }

    /// <summary>Enables or disables the glow that scrolls over the outfit. A disguise has none.</summary>
    public static void ShowDressFlowLight(Actor actor)
    {
        if (actor is not { IsEntityCreated: true, IsDisguised: false, ActStateControl: { } control }) return;
        if (actor.ActData.DressFlowLightId is > 0 and var id && DressFlowLightTable.GetDressFlowLightVo(id) is { } light)
        {
            control.GetSkinnedMeshMaterials(actor);
            control.InitVO(light);
            control.GetFlowTex(light.texName);
        }
        else
        {
            control.SetFlowDisable();
        }
    }

    /// <summary>A player wears no halo itself: its record holds the halos of its follower and its baby.</summary>
    public static void ShowHalos(Actor actor)
    {
        if (!actor.IsOnlinePlayer())
        {
            actor.haloOnActor?.OnChangeHaloState();
            return;
        }
        actor.follower?.ActData.FollowerHaloId = actor.ActData.FollowerHaloId;
        actor.baby?.ActData.BaByHaloId = actor.ActData.BaByHaloId;
    }
}
