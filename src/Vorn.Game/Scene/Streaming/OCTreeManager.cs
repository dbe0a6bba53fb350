using System.Numerics;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>Streams the scene: shows the objects around the player and hides the rest. See docs/scene.md.</summary>
public sealed class OCTreeManager
{
    const string LoginShowcase = "prefab_xj";

    /// <summary>By object index. A holder is created when its object first comes into view.</summary>
    readonly SceneObj?[] sceneObjArray = new SceneObj?[OCTree.MaxObjects];

    readonly SceneryWindow window = new();

    ViewTree? tree;

    /// <summary>The object around which the login scene is shown.</summary>
    OCNodeObj? showcase;

    public static OCTreeManager Instance => Shared.Of<OCTreeManager>();

    /// <summary>True if the next update checks the tree, however little the player has moved.</summary>
    public bool NeedCheckOnce { get; set; }

    /// <summary>True on the login map, which is checked only once, around its showcase object.</summary>
    public bool IsLoginStage { get; set; }

    /// <summary>False if the last tree was unusable, or cannot be checked because the login scene lacks its showcase.</summary>
    internal bool CanStream => tree != null && (!IsLoginStage || showcase != null);

    public void Init(OCTree? tree)
    {
        Destory();
        this.tree = ViewTree.Create(tree, SetView);
        if (this.tree == null) return;
        showcase = this.tree.Objects.FirstOrDefault(static obj => obj.prefabName == LoginShowcase);
        NeedCheckOnce = true;
    }

    public void Update()
    {
        if (tree == null) return;
        window.Update(IsPlayerHidden(), MainUpdate.Instance.IsShowLoading());
        if (CheckNeedUpdate(tree) is not { } position) return;
        NeedCheckOnce = false;
        // Objects appear and vanish beyond the covered radius, so the fog has to be opaque there.
        SceneInfoManager.SetFogEnd(IsLoginStage ? 0 : tree.CoveredRadius);
        tree.Check(position);
    }

    /// <summary>Recycles every shown object and stops every scene effect.</summary>
    public void Destory() // sic
    {
        if (tree == null) return;
        foreach (var obj in tree.Objects) sceneObjArray[obj.indexInTree]?.Destroy();
        Array.Clear(sceneObjArray);
        tree = null;
        showcase = null;
        NeedCheckOnce = false;
    }

    bool IsPlayerHidden()
    {
        if (ActorManager.Instance.Player is not { } player || CamManager.Instance.MainCam is not { } camera) return false;
        var line = Sightline.Of(player.Pos, camera.Transform.Position);
        foreach (var obj in sceneObjArray)
        {
            if (obj?.Blocks(line) == true) return true;
        }
        return false;
    }

    /// <summary>Returns the position to check around, or null if no check is due.</summary>
    Vector3? CheckNeedUpdate(ViewTree running)
    {
        if (IsLoginStage) return NeedCheckOnce ? showcase?.boundCenter : null;
        if (ActorManager.Instance.Player is not { } player) return null;
        return NeedCheckOnce || running.IsCheckDue(player.Pos) ? player.Pos : null;
    }

    void SetView(OCNodeObj obj, SceneNodeState view)
    {
        ref var holder = ref sceneObjArray[obj.indexInTree];
        if (view == SceneNodeState.OutSideView) holder?.Hide();
        else (holder ??= new SceneObj(obj)).Show((int)view);
    }
}
