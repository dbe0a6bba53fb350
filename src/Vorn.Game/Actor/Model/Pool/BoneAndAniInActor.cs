using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The skeleton half of a model: a copy of the bone template with its animator, renderer and state control.</summary>
public sealed class BoneAndAniInActor
{
    readonly Transform parent;
    readonly AssetLeases assets;
    BaseDelegate? resLoadedCallBack;
    AnimatorController? animController;
    SkinnedMeshRenderer? skinnedMesh;
    ActorStateControl? stateControl;
    bool enable;

    /// <summary>The meshes that the template itself carries, such as the ink blot on the ground.</summary>
    MeshRenderer[] rigidMeshes = [];

    /// <param name="cb">Called once, when the skeleton is ready or has failed.</param>
    public BoneAndAniInActor(Transform parent, string boneName, BaseDelegate? cb)
    {
        this.parent = parent;
        Name = boneName;
        resLoadedCallBack = cb;
        assets = new AssetLeases(Report);
    }

    public string Name { get; }

    public Animator? Anim { get; private set; }

    public SceneObject? BoneGO { get; private set; }

    public Transform? BoneTransform => BoneGO?.Transform;

    public bool IsAllReady => BoneGO != null && animController != null;

    /// <summary>Switches the animator, the renderers and the state control together, including those made later.</summary>
    public bool Enable
    {
        get => enable;
        set
        {
            if (value == enable) return;
            enable = value;
            Anim?.Enabled = value;
            skinnedMesh?.Enabled = value;
            stateControl?.Enabled = value;
            foreach (var mesh in rigidMeshes) mesh.Enabled = value;
        }
    }

    /// <summary>Made on first use; needs <see cref="BoneGO"/>.</summary>
    public SkinnedMeshRenderer SkinnedMesh => skinnedMesh ??= Adopt(BoneGO!.Get<SkinnedMeshRenderer>()
        ?? (SkinnedMeshRenderer)BoneGO.Add(new SkinnedMeshRenderer { CastsShadow = false, ReceivesShadow = false }));

    /// <inheritdoc cref="SkinnedMesh"/>
    public ActorStateControl StateControl =>
        // A story destroys the control of its actor.
        stateControl.Exists() ? stateControl : stateControl = Adopt(BoneGO!.GetOrAdd<ActorStateControl>());

    internal bool HasFailed => assets.HasFailed;

    public void ToLoadRes()
    {
        assets.Request<SceneObject>(PrefabLab.Instance, PathManager.ActorBonePath(Name), OnBoneLoaded);
        var reference = PathManager.ActorAnimatorConfigPath(Name);
        assets.Request<AnimatorAndDependRes>(ScriptableObjLab.Instance, reference, OnAnimatorConfigLoaded);
    }

    /// <summary>Releases the assets. The copy is destroyed with the model's root.</summary>
    public void Destroy()
    {
        BoneGO = null;
        Anim = null;
        animController = null;
        skinnedMesh = null;
        stateControl = null;
        rigidMeshes = [];
        assets.Release();
    }

    /// <param name="mesh">Null takes the skin off; a mesh that the template itself carries stays.</param>
    internal void Wear(Mesh? mesh, Material?[]? materials)
    {
        if (mesh == null && skinnedMesh == null) return;
        SkinnedMesh.Mesh = mesh;
        SkinnedMesh.SharedMaterials = materials ?? [];
    }

    /// <summary>Puts the copy at its parent's origin, at unit scale and in the controller's default state.</summary>
    internal void ResetPose()
    {
        BoneTransform!.ResetLocal();
        Anim!.Rewind();
    }

    void OnBoneLoaded(SceneObject template)
    {
        // The pool was reset during the load.
        if (!parent.Object.Exists())
        {
            Destroy();
            return;
        }
        BoneGO = template.Copy(parent);
        BoneGO.Name = template.Name;
        BoneGO.Transform.ResetLocal();
        rigidMeshes = [.. BoneGO.GetAll<MeshRenderer>().Select(Adopt)];
        CheckIsAllReady();
    }

    void OnAnimatorConfigLoaded(AnimatorAndDependRes reference)
    {
        var clips = new DependenceInfo();
        clips.SetAnimatorInfo(reference);
        assets.Request<AnimatorController>(AnimatorLab.Instance, clips.resPath, OnAnimatorLoaded, clips);
    }

    void OnAnimatorLoaded(AnimatorController controller)
    {
        animController = controller;
        CheckIsAllReady();
    }

    void CheckIsAllReady()
    {
        if (!IsAllReady) return;
        Anim = Adopt(BoneGO!.GetOrAdd<Animator>());
        Anim.SkipWhenInvisible = true;
        Anim.Controller = animController;
        Report();
    }

    void Report()
    {
        var callBack = resLoadedCallBack;
        resLoadedCallBack = null;
        callBack?.Invoke();
    }

    T Adopt<T>(T component) where T : Component
    {
        component.Enabled = enable;
        return component;
    }
}
