using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Keeps a pair of wings on a model's back. The wings are an actor of their own.</summary>
public sealed class WingInstance : PropInstance
{
    SceneObject? belongGO;
    Actor? wingActor;
    bool hasSearchedBone;

    /// <summary>The model that carries the wings; by default the actor's.</summary>
    public SceneObject? BelongGO
    {
        get => belongGO ??= actor?.InnerGO;
        set => belongGO = value;
    }

    public Transform? ParentTrans
    {
        get
        {
            if (parentTrans != null || hasSearchedBone || BelongGO is not { } model) return parentTrans;
            parentTrans = FindBone(model);
            hasSearchedBone = true;
            if (parentTrans == null) LogMissingBone(model);
            return parentTrans;
        }
    }

    public bool IsWingCreate => wingActor is { IsEntityCreated: true };

    /// <summary>The wing table's id that was requested last; below 1 for none.</summary>
    public int WingID { get; private set; }

    public override void Init(EPropInstanceType insType, Actor actor)
    {
        propInstanceType = insType;
        this.actor = actor;
    }

    public void Init(EPropInstanceType insType, SceneObject? actorGO)
    {
        propInstanceType = insType;
        ResetGO(actorGO);
    }

    public void ChangeProp(int wingID)
    {
        if (actor is { IsHideModel: true })
        {
            ClearWing();
            return;
        }
        if (wingID == WingID && (wingID == 0 || wingActor is { IsDestroy: false })) return;
        // A preview has no actor to find its model by, so the model must outlast the old wings.
        var bareModel = actor == null && wingID > 0 ? belongGO : null;
        ClearWing();
        WingID = wingID;
        belongGO = bareModel;
        if (wingID < 1 || !WingTable.IsContainWingEcont(wingID)) return;
        var entity = (int)WingTable.GetWingEcontUIntByID(wingID, "entityID");
        var actors = ActorManager.Instance;
        wingActor = actor != null ? actors.CreateWing(actor.GUID, entity) : actors.CreateWing(belongGO, entity);
    }

    public override void ResetParent() => ResetGO(actor?.InnerGO);

    public void ResetGO(SceneObject? innerGO)
    {
        if (belongGO != innerGO)
        {
            belongGO = innerGO;
            parentTrans = null;
            hasSearchedBone = false;
        }
    }

    public override void Update()
    {
        if (!IsWingCreate || ParentTrans is not { } bone) return;
        wingActor!.Pos = bone.Position;
        wingActor.Rotation = FormatChangeTool.QuaternionFromMatrix(bone.LocalToWorld);
    }

    public override void Destroy() => ClearWing();

    public void ClearWing()
    {
        var wings = wingActor;
        WingID = 0;
        wingActor = null;
        propGO = null;
        belongGO = null;
        parentTrans = null;
        hasSearchedBone = false;
        ActorManager.Instance.DestroyActor(wings);
    }
}
