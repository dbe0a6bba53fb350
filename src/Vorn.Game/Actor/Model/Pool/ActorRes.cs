using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One assembled model: a root object, a skeleton and a shared skin. It belongs to its client while in use and to the
/// <see cref="ActorResManager"/> while idle. It keeps its skeleton for life and changes skins as needed.
/// </summary>
public sealed class ActorRes
{
    readonly ActorResManager pool;
    LoadResFinishDelegate? loadResCallBack;

    /// <summary>The parts that the client has been shown; null while the resource has no client.</summary>
    string[]? deliveredParts;

    internal ActorRes(ActorResManager pool, string boneName, string[] parts, LoadResFinishDelegate? callBack)
    {
        this.pool = pool;
        BoneName = boneName;
        PartNameArray = parts;
        loadResCallBack = callBack;
        RootGO = App.Current.World.Create(boneName, pool.ActorRootTrans);
        RootGO.Layer = Layers.Actor;
        Bone = new BoneAndAniInActor(RootTransform, boneName, CheckIsAllResLoaded);
    }

    public bool IsRecycled { get; private set; }

    /// <summary>The skeleton and the skin are loaded and joined.</summary>
    public bool IsAllResReady { get; private set; }

    /// <summary>Game time in seconds.</summary>
    public float RecycledTime { get; private set; }

    public string BoneName { get; }

    public string[] PartNameArray { get; private set; }

    public BoneAndAniInActor Bone { get; }

    /// <summary>Null for a model without parts.</summary>
    public SkinInActor? Skin { get; private set; }

    public SceneObject RootGO { get; }

    public Transform RootTransform => RootGO.Transform;

    /// <summary>A resource is delivered disabled; the client enables it once it has placed the model.</summary>
    public bool Enable
    {
        get => Bone.Enable;
        set => Bone.Enable = value;
    }

    public bool SameBone(string? name) => BoneName == name;

    public bool SamePart(string[]? parts) => parts != null && parts.SequenceEqual(PartNameArray);

    /// <summary>Hides the model and undoes what its client did to it.</summary>
    public void Recycle()
    {
        Enable = false;
        IsRecycled = true;
        RecycledTime = App.Current.Clock.Time;
        loadResCallBack = null;
        deliveredParts = null;
        if (!RootGO.Exists() || !Bone.IsAllReady) return;
        RootGO.SetLayerRecursively(Layers.Actor);
        Bone.ResetPose();
        if (IsAllResReady) ShowSkin();
    }

    public void Reuse(string[] parts, LoadResFinishDelegate? callBack)
    {
        IsRecycled = false;
        ChangeSkin(parts, callBack);
    }

    /// <param name="callBack">
    /// Replaces the callback of a change that is still loading. Receives null if a part fails to load; the old skin then stays.
    /// </param>
    public void ChangeSkin(string[] parts, LoadResFinishDelegate? callBack)
    {
        loadResCallBack = callBack;
        if (!SamePart(parts)) SwapSkin(parts);
        CheckIsAllResLoaded();
    }

    public void RecycleSkin()
    {
        Skin?.MinusRef(CheckIsAllResLoaded);
        Skin = null;
    }

    /// <summary>Completes the pending request once the skeleton and the skin have both loaded, or one has failed.</summary>
    public void CheckIsAllResLoaded()
    {
        if (Bone.HasFailed)
        {
            Destroy();
            TakeCallBack()?.Invoke(BoneName, null);
        }
        else if (Bone.IsAllReady && Skin is { HasFailed: true })
        {
            OnSkinFailed();
        }
        else if (Bone.IsAllReady && Skin is null or { IsAllReady: true })
        {
            if (!IsAllResReady) ShowSkin();
            IsAllResReady = true;
            if (!IsRecycled) deliveredParts = PartNameArray;
            TakeCallBack()?.Invoke(BoneName, this);
        }
    }

    public void Destroy()
    {
        Bone.Destroy();
        RecycleSkin();
        RootGO.Destroy();
    }

    /// <summary>The callback may run inside this call.</summary>
    internal void Load()
    {
        AcquireSkin();
        Bone.ToLoadRes();
    }

    void SwapSkin(string[] parts)
    {
        RecycleSkin();
        IsAllResReady = false;
        PartNameArray = parts;
        AcquireSkin();
    }

    void AcquireSkin()
    {
        if (PartNameArray.Length == 0) return;
        Skin = pool.GetSkin(PartNameArray);
        if (Skin != null)
        {
            Skin.AddRef(CheckIsAllResLoaded);
            return;
        }
        pool.AddSkin(Skin = new SkinInActor(PartNameArray, CheckIsAllResLoaded));
        Skin.ToLoadRes();
    }

    /// <summary>Also drops the renderer's own material copies, and with them any tint that a client left behind.</summary>
    void ShowSkin() => Bone.Wear(Skin?.CombinedMesh, Skin?.MatArray);

    /// <summary>A client keeps the model in its old skin. Without a client, the skeleton goes to the pool.</summary>
    void OnSkinFailed()
    {
        var callBack = TakeCallBack();
        if (deliveredParts == null && !IsRecycled) pool.RecycleActorRes(this);
        var oldParts = deliveredParts ?? [];
        // Should the old skin have to load again and fail too, the model ends up bare.
        if (deliveredParts != null) deliveredParts = [];
        if (RootGO.Exists()) ChangeSkin(oldParts, null);
        callBack?.Invoke(BoneName, null);
    }

    LoadResFinishDelegate? TakeCallBack()
    {
        var callBack = loadResCallBack;
        loadResCallBack = null;
        return callBack;
    }
}
