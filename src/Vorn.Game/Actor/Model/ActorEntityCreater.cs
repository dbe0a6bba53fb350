using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Builds and owns one model of one actor: loads the entity description, takes a skeleton and skin from the pool, links them to
/// the actor and adds what the actor's kind needs. A creater is never reused; after <see cref="Destroy"/> it does nothing.
/// </summary>
public abstract class ActorEntityCreater // sic
{
    readonly AssetLeases description;
    bool isRequested, needSaveHUD, needSaveAI;
    EntityVO? entityVO;
    Outfit? outfit;
    ActorRes? actorRes;
    ModelFXDealer? modelFxDealer;

    /// <summary>The parts of a change of clothes that is still loading.</summary>
    string[]? toChangeNameArray;

    /// <summary>A change of clothes that arrived while the model was loading.</summary>
    (string? Head, string? Body)? earlyChange;

    protected ActorEntityCreater(Actor act)
    {
        actor = act;
        entityID = act.EntityID;
        description = new AssetLeases(Fail);
    }

    /// <summary>The model could not be built and never will be. The reason has been logged.</summary>
    internal bool HasFailed { get; private protected set; }

    /// <summary>The model stands for a morph or a costume, not for the actor's own shape.</summary>
    internal bool IsDisguise { get; private protected init; }

    protected Actor actor { get; }

    protected bool isDestroied { get; set; } // sic

    // The options of a kind, set by its constructor.
    protected uint entityID { get; init; }
    protected EHUDType hudType { get; init; }
    protected AvatarDataType partDataType { get; init; }
    protected bool needActorStateControl { get; init; } = true;
    protected bool needAI { get; init; }
    protected bool needFx { get; init; }
    protected bool needDressLight { get; init; }
    protected bool autoSetProp { get; init; }

    private protected virtual Layers Layer => ActorLayers.Of(actor);

    private protected bool IsOwnPlayer => actor.GUID == UserDataManager.Instance.playeruid;

    private protected string RootName => $"{actor.ActData.ActorType}_{actor.GUID}";

    /// <summary>Makes the coming <see cref="Destroy"/> keep the overhead name or the AI agent for the next model.</summary>
    public virtual void BeforeDestroy(bool saveHUD, bool saveAI)
    {
        needSaveHUD = saveHUD;
        needSaveAI = saveAI;
    }

    public virtual void Destroy()
    {
        if (isDestroied) return;
        isDestroied = true;
        description.Release();
        if (hudType != EHUDType.None && !needSaveHUD)
        {
            HUDManager.Instance.HideHUDName(actor);
            actor.IsShowHUDName = false;
        }
        RemovePropOnActor();
        if (needDressLight) actor.ActStateControl?.SetFlowDisable();
        if (needAI && !needSaveAI) actor.DestroyAIAgent();
        if (actor.ActStateControl is { } control)
        {
            control.EndState();
            control.Enabled = false;
        }
        Unlink();
        modelFxDealer?.OnDestroy();
        if (actorRes != null) ActorResManager.Instance.RecycleActorRes(actorRes);
        modelFxDealer = null;
        actorRes = null;
        entityVO = null;
        outfit = null;
    }

    /// <summary>Starts the build, which may finish inside this call. Calling it again never builds a second model.</summary>
    public virtual void CreateActorToScene()
    {
        if (isDestroied || isRequested || !BeforeLoadMotionInfo()) return;
        isRequested = true;
        if (entityID == 0)
        {
            CustomDebug.LogWarning($"[模型] 实体ID为0. actor:{RootName} typeID:{actor.TypeID}");
            HasFailed = true;
            return;
        }
        var entityMotionInfoPath = PathManager.EntityMotionInfoPath(entityID);
        description.Request<EntityVO>(ScriptableObjLab.Instance, entityMotionInfoPath, OnMotionInfoLoaded);
    }

    /// <summary>Puts another head and body on the model. An empty name keeps the current part.</summary>
    public void ChangeModel(string? head, string? body)
    {
        if (isDestroied || partDataType != AvatarDataType.Server) return;
        if (actorRes == null)
        {
            if (outfit != null) earlyChange = (head, body);
            return;
        }
        if (outfit!.With(head, body) is not { } parts) return;
        toChangeNameArray = parts;
        if (PartNames.CheckPartArrayIsCorrect(parts))
        {
            // Also for unchanged parts: they load nothing, and they call off a change that is still loading.
            ActorResManager.Instance.RequestActorSkinChange(actorRes, parts, OnActorSkinChanged);
            return;
        }
        CustomDebug.Log("换装数据有空,不全");
        OnActorSkinChanged(outfit.BoneName, actorRes);
    }

    /// <summary>Gives a reused player its AI agent back.</summary>
    public void CheckRecreatePlayerAI()
    {
        if (needAI && !isDestroied) CreateAI();
    }

    /// <summary>Called only for a model without a state control.</summary>
    public void LateUpdate() => modelFxDealer?.OnDelayUpdate();

    /// <summary>
    /// Shows or hides the whole model according to <see cref="Actor.IsHideModel"/>. It gets its glow and props only when shown.
    /// </summary>
    internal void ApplyVisibility()
    {
        if (actorRes == null) return;
        actor.ShowBody(!actor.IsHideModel);
        if (actor.IsHideModel)
        {
            // A hidden actor gets no late update, so its effects would hang in the air where it was last seen.
            actor.ActStateControl?.SuspendFX();
            return;
        }
        if (needFx) CreateModelFx();
        if (needDressLight) ActorPresentation.ShowDressFlowLight(actor);
        if (autoSetProp) SetPorpOnActor();
    }

    /// <returns>False cancels the build.</returns>
    protected virtual bool BeforeLoadMotionInfo() => true;

    /// <param name="result">The <see cref="ActorRes"/>, or null if the build has failed.</param>
    protected virtual void OnActorResLoaded(string name, object? result)
    {
        actorRes = (ActorRes?)result;
        if (actorRes == null || !actor.HasServerCreateActorData)
        {
            OnBuildFailed(isMissing: result == null);
            return;
        }
        Link(actorRes);
        if (hudType != EHUDType.None && !actor.IsShowHUDName)
        {
            HUDManager.Instance.ShowHUDName(actor, hudType);
            actor.IsShowHUDName = true;
        }
        if (needActorStateControl)
        {
            var control = actor.ActStateControl = actorRes.Bone.StateControl;
            control.Init(actor, entityVO);
            control.StartLoop();
        }
        if (needAI && !isDestroied) CreateAI();
        ApplyVisibility();
        if (earlyChange is var (head, body)) ChangeModel(head, body);
        if (!isDestroied) OnBuilt();
    }

    protected virtual void SetPorpOnActor() // sic
    {
        if (CreateProps(outfit?.configAvatar)) actor.ActStateControl?.SynMountState();
    }

    protected virtual void CreateAI() => CreatePlayerAI();

    protected void TryCreateBuffFX() => actor.buffOnActor?.ShowBuffOnEntityCreate();

    protected void TryCreateFantasyFX() => actor.fantasyOnActor?.ShowFantasyOnEntityCreate();

    protected void TryCreateMedalHonorFX() => actor.medalHonorOnActor?.ShowMedalHonorOnEntityCreate();

    protected void TryCreateHaloFX() => actor.haloOnActor?.ShowHaloOnEntityCreate();

    protected void TryCreateSceneFx() => actor.sceneOnActor?.ShowSceneFxEntityCreate();

    /// <summary>A kind's own steps, once the model is linked and running.</summary>
    private protected virtual void OnBuilt() { }

    /// <returns>False if the actor already had props; those move to this model.</returns>
    private protected bool CreateProps(ConfigAvatar? costume)
    {
        if (actor.propOnAct is { } props)
        {
            props.ResetFollowTarget();
            return false;
        }
        (actor.propOnAct = new PropOnActor()).Init(actor, costume);
        return true;
    }

    /// <summary>Dresses and arms a monster or NPC from its record.</summary>
    private protected void Equip()
    {
        SetPorpOnActor();
        actor.ChangePart();
    }

    /// <summary>Announces a player's model of any shape.</summary>
    /// <param name="postsCommand">Also notifies the scripts, if the model is the local player's.</param>
    private protected void AnnouncePlayer(bool postsCommand)
    {
        if (actor.IsUnderPlayControl)
        {
            if (postsCommand) NotificationManager.Instance.PostCommand(NoticeCommand.PlayerEneityCreated);
            PlayerIToAController.Instance.OnPlayerEntityCreate();
        }
        NotificationManager.Instance.PostMessage(ENotificationInfo.EntityCreatFinish, actor);
    }

    /// <summary>Makes an effect the actor's model, under a root object of its own.</summary>
    private protected void LinkEffect(SceneObject effect, Quaternion rotation)
    {
        var root = App.Current.World.Create(RootName, ActorResManager.Instance.ActorRootTrans);
        root.Layer = Layers.Actor;
        root.Transform.Position = actor.Pos;
        root.Transform.Rotation = rotation;
        effect.Transform.SetParent(root.Transform);
        effect.Transform.ResetLocal();
        actor.InnerGO = effect;
        actor.ActEntity = root;
        actor.IsEntityCreated = true;
    }

    private protected void UnlinkEffect()
    {
        EffectManager.Instance.DestoryEffect(actor.InnerGO);
        actor.ActEntity?.Destroy();
        Unlink();
    }

    private protected void Unlink()
    {
        // The actor keeps facing the way its model did.
        actor.Rotation = actor.Rotation;
        actor.InnerGO = null;
        actor.ActEntity = null;
        actor.ActRes = null;
        actor.ActStateControl = null;
        actor.IsEntityCreated = false;
    }

    void OnMotionInfoLoaded(EntityVO vo)
    {
        if (vo.partNames is not { Count: > 0 })
        {
            CustomDebug.LogError($"[模型] 实体没有部件. actor:{RootName} entityID:{entityID}");
            Fail();
            return;
        }
        entityVO = vo;
        outfit = new Outfit(actor, vo.boneName, vo.partNames);
        outfit.UpdatePartName(partDataType);
        ReqActorRes();
    }

    void ReqActorRes() => ActorResManager.Instance.RequestActorRes(outfit!.BoneName, outfit.partNames, OnPoolResult);

    void OnPoolResult(string name, object? result)
    {
        if (isDestroied)
        {
            if (result is ActorRes late) ActorResManager.Instance.RecycleActorRes(late);
            return;
        }
        // One missing piece of clothing must not make the actor invisible.
        if (result == null && outfit!.Undress()) ReqActorRes();
        else OnActorResLoaded(name, result);
    }

    void Fail() => OnActorResLoaded("", null);

    /// <param name="isMissing">An asset could not be loaded. Otherwise the actor is no longer described.</param>
    void OnBuildFailed(bool isMissing)
    {
        var hasOtherShape = isMissing && IsDisguise;
        HasFailed = !hasOtherShape;
        if (hasOtherShape) BeforeDestroy(saveHUD: true, saveAI: true);
        Destroy();
        if (hasOtherShape) actor.AbandonDisguise(entityID);
        // Without a model the player could not even move.
        else if (isMissing && actor.IsUnderPlayControl) LevelManager.Instance.AbandonMap(reason: null);
    }

    void Link(ActorRes res)
    {
        res.RootGO.Name = RootName;
        res.RootGO.SetLayerRecursively(Layer);
        res.RootTransform.Position = actor.Pos;
        res.RootTransform.Rotation = actor.Rotation;
        res.Enable = true;
        actor.ActRes = res;
        actor.ActEntity = res.RootGO;
        actor.InnerGO = res.Bone.BoneGO;
        actor.IsEntityCreated = true;
    }

    void OnActorSkinChanged(string name, object? result)
    {
        if (isDestroied || toChangeNameArray == null) return;
        if (result != null) outfit!.partNames = toChangeNameArray;
        toChangeNameArray = null;
        if (needFx) CreateModelFx();
    }

    void CreateModelFx() => modelFxDealer ??= new ModelFXDealer(actorRes!.Bone.BoneTransform!, entityVO!, actor.ActData.Size);

    void RemovePropOnActor()
    {
        actor.propOnAct?.OnDestroy();
        actor.propOnAct = null;
    }

    void CreatePlayerAI()
    {
        if (LevelManager.Instance.IsRobotDuel)
        {
            actor.DestroyAIAgent();
            actor.aiAgent = new RobotAIAgent(actor);
            return;
        }
        if (!actor.IsUnderPlayControl) return;
        if (actor.aiAgent is { } agent) agent.UpdateData(actor);
        else actor.aiAgent = new PlayerAIAgent(actor);
        SkillsOnPlayerManager.Instance.ApplyCacheAIState();
    }
}
