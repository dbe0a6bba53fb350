using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Builds and dresses the model of an entity without an actor, for a preview. A callback may run inside the call that caused it.
/// If a load fails, that is logged, the builder destroys itself and its owner is not notified.
/// </summary>
public class ModelEntityCreater // sic
{
    BaseDelegate<string, object?>? motionInfoLoadedCallBack, actorResLoadedCallBack, actorSkinChangedCallBack;
    bool auto, needFx;
    uint entityID;
    string boneName = "", convertBoneName = "";
    AssetLeases? description;
    EntityVO? entityVO;
    ModelFXDealer? modelFxDealer;

    /// <summary>The entity's own parts.</summary>
    string[] orgParts = [];

    /// <summary>The parts that the model wears or is being built with, and those of a change that is still loading.</summary>
    string[]? partNames, toChangeNameArray;

    /// <summary>Numbers the requests to the pool. A model that arrives for any but the latest goes straight back.</summary>
    int latestRequest;

    public bool IsInUse { get; set; }

    /// <summary>Null until the model has arrived.</summary>
    public ActorRes? actorRes { get; set; }

    /// <summary>Null until the entity description has arrived.</summary>
    public PreviewCamData[]? PreviewCamDataArray { get; set; }

    internal bool isDestroyed { get; private set; }

    public static void SetActive(SceneObject? go, bool isActive)
    {
        if (go.Exists()) Parking.SetVisible(go.Transform, isActive);
    }

    public static string ConvertName(string name) => PartNames.ConvertName(name);

    public static bool IsTheSamePart(string? aString, string? bString) => PartNames.IsTheSamePart(aString, bString);

    public static bool CheckPartArrayIsCorrect(string[]? parts) => parts != null && !parts.Any(string.IsNullOrEmpty);

    /// <param name="motionInfoLoaded">Receives the <see cref="EntityVO"/>.</param>
    /// <param name="actorSkinCreated">Receives the <see cref="ActorRes"/>, still disabled.</param>
    /// <param name="auto">Builds the model with the entity's own parts; otherwise call <see cref="ReqActorRes"/>.</param>
    public void CreateModel(
        uint entityID, BaseDelegate<string, object?>? motionInfoLoaded, BaseDelegate<string, object?>? actorSkinCreated,
        bool auto, bool needFx)
    {
        RecycleModel();
        this.entityID = entityID;
        this.auto = auto;
        this.needFx = needFx;
        IsInUse = true;
        isDestroyed = false;
        motionInfoLoadedCallBack = motionInfoLoaded;
        actorResLoadedCallBack = actorSkinCreated;

        var entityMotionInfoPath = PathManager.EntityMotionInfoPath(entityID);
        description = new AssetLeases(Destroy);
        description.Request<EntityVO>(ScriptableObjLab.Instance, entityMotionInfoPath,
            entity => OnMotionInfoLoaded(entityMotionInfoPath, entity));
    }

    /// <summary>Parts of another skeleton are logged, and replaced by the entity's own.</summary>
    public void ReqActorRes(string bone, string[]? pNames)
    {
        if (pNames == null) return;
        partNames = Array.ConvertAll(pNames, ConvertName);
        if (!IsMatchBone(partNames.ElementAtOrDefault(1), partNames.FirstOrDefault())) partNames = orgParts;
        var request = ++latestRequest;
        ActorResManager.Instance.RequestActorRes(bone, partNames, (name, result) =>
        {
            if (request == latestRequest) OnActorResLoaded(name, result);
            else if (result is ActorRes late) ActorResManager.Instance.RecycleActorRes(late);
        });
    }

    /// <summary>Does nothing until the model has arrived. An empty name stands for the entity's own part.</summary>
    /// <param name="actorSkinChanged">Receives the <see cref="ActorRes"/>, unless a later change replaces this one.</param>
    public void ChangeModel(string? head, string? body, BaseDelegate<string, object?>? actorSkinChanged)
    {
        if (actorRes == null) return;
        FillHeadAndBodyIfEmpty(ref head, ref body);
        if (!IsMatchBone(head, body)) return;
        IsInUse = true;
        actorSkinChangedCallBack = actorSkinChanged;
        toChangeNameArray = PartNames.Change(partNames ?? [], head, body);
        if (CheckPartArrayIsCorrect(toChangeNameArray))
        {
            // Also for unchanged parts: they load nothing, and they call off a change that is still loading.
            ActorResManager.Instance.RequestActorSkinChange(actorRes, toChangeNameArray, OnActorSkinChanged);
            return;
        }
        CustomDebug.Log("换装数据有空,不全");
        OnActorSkinChanged(boneName, null);
    }

    /// <summary>Returns the model to the pool, now or as soon as it arrives. No callback runs after this.</summary>
    public void RecycleModel()
    {
        latestRequest++;
        DestroyModelFx();
        if (actorRes != null) ActorResManager.Instance.RecycleActorRes(actorRes);
        description?.Release();
        actorRes = null;
        description = null;
        entityVO = null;
        toChangeNameArray = null;
    }

    public virtual void Destroy()
    {
        isDestroyed = true;
        RecycleModel();
    }

    public void Active()
    {
        SetActive(actorRes?.Bone.BoneGO, true);
        IsInUse = true;
        if (needFx) CreateModelFx();
    }

    public void Deactive() // sic
    {
        SetActive(actorRes?.Bone.BoneGO, false);
        IsInUse = false;
        DestroyModelFx();
    }

    /// <summary>Starts the entity's permanent effects.</summary>
    public void CreateModelFx()
    {
        if (actorRes?.Bone.BoneTransform is { } model) modelFxDealer ??= new ModelFXDealer(model, entityVO, 1);
    }

    public void DestroyModelFx()
    {
        modelFxDealer?.OnDestroy();
        modelFxDealer = null;
    }

    public void LateUpdate() => modelFxDealer?.OnDelayUpdate();

    /// <summary>Returns false while the model cannot carry effects yet.</summary>
    public bool AddAddictiveFx(string fxName, int typeID) // sic
    {
        modelFxDealer?.AddAdditionalFx(fxName, typeID);
        return modelFxDealer != null;
    }

    /// <inheritdoc cref="AddAddictiveFx(string, int)"/>
    public bool AddAddictiveFx(BindArtEffectVO vo)
    {
        modelFxDealer?.AddAdditionalFx(vo);
        return modelFxDealer != null;
    }

    /// <summary>Stops all additional effects of that name.</summary>
    public void RemoveAddictiveFx(string? name) => modelFxDealer?.RemoveAddtionalFxList(name); // sic

    /// <summary>Returns whether the model is of that entity and wears that head and body; null is the entity's own.</summary>
    public bool IsTheSame(int entityID, string? headName, string? bodyName)
    {
        if (entityID != this.entityID) return false;
        if (partNames == null) return headName == null && bodyName == null;
        string?[] wanted = [ReplaceOrgPartToNull(headName), ReplaceOrgPartToNull(bodyName)];
        return partNames.Select(ReplaceOrgPartToNull).OfType<string>().ToHashSet()
            .SetEquals(wanted.OfType<string>().Where(static name => name.Length > 0));
    }

    public string? ReplaceOrgPartToNull(string? partName) => orgParts.Contains(partName) ? null : partName;

    /// <summary>Logs an error if a part belongs to another skeleton.</summary>
    public bool IsMatchBone(string? head, string? body)
    {
        if (PartNames.Fits(head, convertBoneName) && PartNames.Fits(body, convertBoneName)) return true;
        CustomDebug.LogErrorFormat(
            "[Model] avatar数据与骨骼不匹配 entityID:{0},converBoneName:{1},boneName:{2},head:{3},head:{4}", // sic
            entityID, convertBoneName, boneName, head, body);
        return false;
    }

    public void FillHeadAndBodyIfEmpty(ref string? headName, ref string? bodyName) =>
        (headName, bodyName) = PartNames.FillHeadAndBodyIfEmpty(orgParts, headName, bodyName);

    /// <summary>For an effect that two decorations may share: the other one's copy keeps playing.</summary>
    internal void RemoveOneAdditiveFx(string name) => modelFxDealer?.RemoveAdditionalFx(name);

    void OnMotionInfoLoaded(string name, EntityVO entity)
    {
        entityVO = entity;
        boneName = entity.boneName;
        convertBoneName = ConvertName(entity.boneName);
        orgParts = [.. entity.partNames?.Select(ConvertName) ?? []];
        partNames = orgParts;
        PreviewCamDataArray = entity.previewCamArray;
        var request = latestRequest;
        motionInfoLoadedCallBack?.Invoke(name, entity);
        // The callback may have requested other parts, or recycled the builder.
        if (auto && request == latestRequest) ReqActorRes(boneName, orgParts);
    }

    void OnActorResLoaded(string name, object? result)
    {
        if (result is not ActorRes res)
        {
            Destroy();
            return;
        }
        if (actorRes != null) ActorResManager.Instance.RecycleActorRes(actorRes);
        DestroyModelFx();
        actorRes = res;
        actorResLoadedCallBack?.Invoke(name, res);
        if (needFx) CreateModelFx();
    }

    /// <param name="result">Null if the new parts could not be loaded; the model then keeps its old ones.</param>
    void OnActorSkinChanged(string name, object? result)
    {
        if (toChangeNameArray == null) return;
        if (result != null) partNames = toChangeNameArray;
        toChangeNameArray = null;
        actorSkinChangedCallBack?.Invoke(name, actorRes);
        if (needFx) CreateModelFx();
    }
}
