using System.Numerics;
using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// Keeps a mount under its rider and finds the seat. The mount is an actor of its own, which runs or stands on the spot. The
/// rider's state handlers put the rider's model on the seat.
/// </summary>
public class RiderInstance : PropInstance
{
    const string riderBoneName = "ride";

    /// <summary>The state that was last passed to the mount.</summary>
    ECharactorStateECont riderState = NoneState;

    SceneObject? belongGO;
    Transform? rideTrans;
    int currentRiderID;

    /// <summary>The seat in the world; zero while there is none.</summary>
    public Vector3 ActorPos { get; set; }

    public Quaternion ActorRotation { get; set; } = Quaternion.Identity;

    /// <summary>The rider's model; by default the actor's.</summary>
    public SceneObject? BelongGO => belongGO ??= actor?.InnerGO;

    public Transform? ParentTrans => parentTrans ??= FindBone(BelongGO);

    public bool IsRiderCreate => mountActor is { IsEntityCreated: true };

    protected Actor? mountActor { get; private set; }

    public override void Init(EPropInstanceType insType, Actor actor)
    {
        propInstanceType = insType;
        this.actor = actor;
        riderState = NoneState;
    }

    public void Init(EPropInstanceType insType, SceneObject? innerGO)
    {
        propInstanceType = insType;
        belongGO = innerGO;
        parentTrans = FindBone(innerGO);
    }

    /// <param name="riderID">A row of the mount table, or 0 to dismount.</param>
    public void ChangeProp(int riderID)
    {
        var isHidden = actor is { IsHideModel: true };
        // A reconnection destroys all actors, including the mount of a preview that stays open.
        if (!isHidden && riderID == currentRiderID && mountActor is not { IsDestroy: true }) return;
        if (mountActor != null) ClearRider();
        if (isHidden) return;
        currentRiderID = riderID;
        if (riderID <= 0 || !MountTable.IsContainMountModelECont(riderID)) return;
        mountActor = CreateMount(riderID, (int)MountTable.GetMountModelEContUIntByID(riderID, "entityID"));
    }

    public override void ResetParent() => ResetGO(actor?.InnerGO);

    public void ResetGO(SceneObject? innerGO)
    {
        if (belongGO != innerGO)
        {
            belongGO = null;
            parentTrans = null;
        }
    }

    public override void Update()
    {
        if (mountActor is not { IsEntityCreated: true } mount || ParentTrans == null) return;
        if (actor != null)
        {
            mount.Pos = actor.Pos;
            mount.Rotation = actor.Rotation;
            UpdateState();
        }
        else if (belongGO.Exists() && mount.InnerGO.Exists())
        {
            mount.InnerGO.Transform.Rotation = belongGO.Transform.Rotation;
            mount.InnerGO.Transform.LocalScale = Vector3.One;
            belongGO.Transform.Position = ActorPos;
        }
        CalculateActorTrns();
    }

    public override void Destroy() => ClearRider();

    public void ClearRider()
    {
        var mount = mountActor;
        currentRiderID = 0;
        riderState = NoneState;
        mountActor = null;
        parentTrans = null;
        rideTrans = null;
        belongGO = null;
        propGO = null;
        // The state handlers would otherwise put a rider who sits down to meditate back on the old seat.
        ActorPos = Vector3.Zero;
        ActorRotation = Quaternion.Identity;

        ActorPresentation.LeaveSeat(actor);
        ActorManager.Instance.DestroyActor(mount);
    }

    /// <summary>Sends the mount one command for each change between running and standing.</summary>
    public void UpdateState()
    {
        if (actor == null) return;
        var state = actor.ActStateControl?.currentState == MoveState ? MoveState : IdleState;
        if (state == riderState) return;
        riderState = state;
        ChangeRiderAniState();
    }

    public void ChangeRiderAniState()
    {
        if (mountActor is not { IsEntityCreated: true } mount) return;
        if (riderState == MoveState) mount.EnqueueCommand(new MoveMotionCommand(0));
        else if (riderState == IdleState) mount.EnqueueCommand(new StopMotionCommand(0));
    }

    public void CalculateActorTrns() // sic
    {
        propGO ??= mountActor?.InnerGO;
        rideTrans ??= FindDeepChild(propGO?.Transform, riderBoneName);
        if (rideTrans == null || ParentTrans is not { } bone)
        {
            ActorPos = Vector3.Zero;
            ActorRotation = Quaternion.Identity;
            return;
        }
        var axes = Matrix4x4.CreateScale(bone.LocalScale) * Matrix4x4.CreateFromQuaternion(rideTrans.Rotation);
        ActorPos = rideTrans.Position;
        ActorRotation = FormatChangeTool.QuaternionFromMatrix(axes);
    }

    /// <summary>
    /// The state handlers seat the model before the animators run, so on a galloping mount it would trail the seat by a frame.
    /// </summary>
    internal void SeatActor()
    {
        if (actor is not { ActStateControl.currentState: IdleState or MoveState } || ActorPos.Near(Vector3.Zero)) return;
        if (actor.InnerGO is { Transform: var model })
        {
            model.Position = ActorPos;
            model.Rotation = ActorRotation;
        }
    }

    private protected virtual Actor? CreateMount(int riderID, int entityID) => actor != null
        ? ActorManager.Instance.CreateMount(actor.GUID, entityID)
        : ActorManager.Instance.CreateMount(belongGO, entityID);
}
