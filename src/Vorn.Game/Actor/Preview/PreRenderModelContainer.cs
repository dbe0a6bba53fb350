using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One preview slot: a model that stands far outside the map, and the camera that renders it. Every frame it compares the
/// requested description with what it shows and changes only the difference, so the latest request always wins.
/// </summary>
public sealed class PreRenderModelContainer
{
    /// <summary>Metres between two slots; more than a preview camera's far plane.</summary>
    const float SlotSpacing = 50;

    readonly Vector3 renderActorPos;
    readonly PreviewCamera camera;
    readonly PreviewProps props;
    readonly PreviewGround ground;
    readonly PreviewAnimation animation = new();
    readonly PreviewEffects effects = new();
    readonly PreviewFlowLight flowLight = new();

    PreviewModelInfo currentPreviewModel;
    ModelEntityCreater? modelEntityCreater;

    /// <summary>The head and body that the builder was last asked for. It accepts no change while its model is loading.</summary>
    (string? Head, string? Body) requestedParts;

    public PreRenderModelContainer(int index)
    {
        renderActorPos = new Vector3(-100 - (index * SlotSpacing), 0, 100);
        props = new PreviewProps(renderActorPos);
        ground = new PreviewGround(renderActorPos);
        // The UI updates before the animators, so props that were placed only then would trail their bones by a frame.
        camera = new PreviewCamera(index, renderActorPos, afterAnimation: props.UpdateWeapon);
    }

    public bool IsInUsed { get; set; } // sic

    public RenderTexture? TargetTexture => camera.Texture;

    ActorRes? actorRes => modelEntityCreater?.actorRes;

    (string? Head, string? Body) WantedParts => (currentPreviewModel.headName, currentPreviewModel.bodyName);

    public void Active() => IsInUsed = true;

    /// <summary>Returns whether all props and effects are in place.</summary>
    public bool ShowByEntityID(PreviewModelInfo info, bool isUpdate)
    {
        var pending = ShowActorModel(info, 0, isUpdate);
        camera.SetRenderTexture(info.width, info.height);
        return pending == 0;
    }

    /// <summary>Returns <paramref name="isEnd"/> plus the number of attachment and effect steps that are still pending.</summary>
    public int ShowActorModel(PreviewModelInfo info, int isEnd, bool isUpdate)
    {
        ShowBaseModel(info, isUpdate);
        var model = actorRes?.Bone.BoneGO;
        ReadOnlySpan<bool> steps =
        [
            props.ShowRider(info, model),
            props.ShowWeapon(info, model),
            effects.Fantasy.Show(info.fantasyID, modelEntityCreater),
            effects.ShowFootprint(info, modelEntityCreater),
            effects.MedalHonor.Show(info.medalHonorID, modelEntityCreater),
            effects.FollowerHalo.Show(info.followerHaloID, modelEntityCreater),
            effects.BabyHalo.Show(info.babyHaloID, modelEntityCreater),
        ];
        animation.UpdateAnimator(info.isAniLoop);
        return isEnd + steps.Count(false);
    }

    public void UpdateWeapon() => props.UpdateWeapon();

    public void Destroy()
    {
        IsInUsed = false;
        HideOld();
        ground.HideFx();
        camera.Destroy();
        currentPreviewModel.Clear();
    }

    void ShowBaseModel(in PreviewModelInfo info, bool isUpdate)
    {
        // A build that has failed is tried again only with a new description, which may name other parts.
        var isRetry = isUpdate && modelEntityCreater is { isDestroyed: true };
        var isNewModel = isRetry || info.entityID != currentPreviewModel.entityID;
        if (isNewModel) HideOld();
        currentPreviewModel.DeepCopy(info);
        if (isNewModel) ShowNew();
        if (modelEntityCreater is not { } builder) return;

        camera.ApplyCamData(builder.PreviewCamDataArray, info);
        ground.Show(info, camera.Camera);
        if (builder.actorRes is not { Bone.BoneTransform: { } model } res) return;

        if (requestedParts != WantedParts) ChangeActorSkin(builder);
        animation.StartPlayAni(res.Bone.Anim!, info.aniType);
        flowLight.UpdateDressFlowingLight(res.Bone.SkinnedMesh, info.dressFlowLightID);
        model.Euler = new Vector3(0, info.angle, 0);
        // The effects move before the model leaves the seat of its mount; the rider step then puts it back there.
        builder.LateUpdate();
        model.Position = renderActorPos;
    }

    /// <summary>All that follows the model goes with it: the pool may hand the skeleton to an actor at once.</summary>
    void HideOld()
    {
        props.Destroy();
        effects.ForgetModel();
        flowLight.ClearFlowingLight();
        animation.ForgetModel();
        modelEntityCreater?.Destroy();
        modelEntityCreater = null;
    }

    void ShowNew()
    {
        var entityID = currentPreviewModel.entityID;
        if (entityID == 0)
        {
            ground.HideFx();
            return;
        }
        modelEntityCreater = new ModelEntityCreater();
        // The parts are chosen when the description arrives, since the request can change until then.
        modelEntityCreater.CreateModel(entityID, MotionInfoLoaded, OnActorResLoaded, auto: false, needFx: true);
    }

    void ChangeActorSkin(ModelEntityCreater builder)
    {
        requestedParts = WantedParts;
        builder.ChangeModel(requestedParts.Head, requestedParts.Body, OnActorSkinChanged);
    }

    void MotionInfoLoaded(string name, object? description)
    {
        var entity = (EntityVO)description!;
        requestedParts = WantedParts;
        var parts = entity.partNames?.ConvertAll(part => PartNames.Replace(part, requestedParts.Head, requestedParts.Body));
        modelEntityCreater!.ReqActorRes(entity.boneName, [.. parts ?? []]);
    }

    void OnActorResLoaded(string name, object? result)
    {
        var res = (ActorRes)result!;
        res.RootGO.Name = "PreRenderModel";
        res.RootTransform.Position = renderActorPos;
        res.Bone.BoneTransform!.LocalScale = Vector3.One;
        res.Enable = true;
    }

    void OnActorSkinChanged(string name, object? result)
    {
        if (result != actorRes) CustomDebug.LogError("原有角色模型尚未回收！");
    }
}
