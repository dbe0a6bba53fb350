using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// Shows a packed scene with the game's light, fog and streaming rules. The gallery has no asset caches, so objects and their
/// high-resolution textures are taken straight from the bundles.
/// </summary>
sealed class SceneView
{
    const string LowSuffix = "@low";

    readonly Transform root;
    readonly ViewTree tree;
    readonly Dictionary<OCNodeObj, SceneObject> instances = [];

    public SceneView(string scene, Transform parent)
    {
        root = App.Current.World.Create("[Scene]", parent).Transform;
        tree = ViewTree.Create(Art.Find<OCTree>($"scene/info/{scene}_octree"), SetView)!;
        var lighting = Art.Find<SceneLightmap>($"scene/info/{scene}_lightmap");
        App.Current.RenderPipeline.Lightmaps = lighting.ToSlots();
        // The controller adopts a root of this name, so the light ends with the sheet.
        var lightRoot = App.Current.World.Create("[Light]");
        LightController.Instance.SetLight(lighting.directionalLightVO);
        lightRoot.Transform.SetParent(parent);
        SceneInfoManager.Instance.InitSceneInfo(Art.Find<SceneInfo>($"scene/info/{scene}_sceneinfo"));
        Camera = App.Current.World.Create("camera", parent).Add<Camera>();
        Camera.Clear = CameraClear.Color;
        Camera.Background = lighting.fogColor;
        Camera.Layers = ~Layers.UI;
    }

    public Camera Camera { get; }

    /// <summary>Returns the settings of a map's first camera node.</summary>
    public static CamPosData CameraOf(string map)
    {
        var node = Art.Find<CopyConfig>($"dup/info/{map}").copyVOData!.camVOArray![0];
        return new CamPosData(node.fieldOfView, node.offsetPos, node.angle);
    }

    public Transform Find(string path) => root.Find(path) ?? throw new InvalidOperationException($"There is no '{path}'.");

    /// <summary>Shows the objects once, as on the login map.</summary>
    public void ShowAround(Vector3 position) => tree.Check(position);

    public void Follow(Vector3 player)
    {
        SceneInfoManager.SetCharacterPosition(player);
        SceneInfoManager.SetFogEnd(tree.CoveredRadius);
        if (instances.Count == 0 || tree.IsCheckDue(player)) tree.Check(player);
    }

    /// <summary>Clears the fog and the follow light, which are global and would stay on the next sheet.</summary>
    public static void Leave()
    {
        SceneInfoManager.Instance.InitSceneInfo(new SceneInfo());
        SceneInfoManager.SetFogEnd(0);
    }

    static void UseHighTexture(Material material)
    {
        if (material.MainTexture?.Name is not { } name || !name.EndsWith(LowSuffix, StringComparison.Ordinal)) return;
        material.MainTexture = Art.Find<Texture2D>($"scene/tex/{name[..^LowSuffix.Length]}");
    }

    void SetView(OCNodeObj record, SceneNodeState view)
    {
        if (view != SceneNodeState.OutSideView && !instances.ContainsKey(record)) instances[record] = Instantiate(record);
        else if (view == SceneNodeState.OutSideView && instances.Remove(record, out var instance)) instance.Destroy();
    }

    SceneObject Instantiate(OCNodeObj record)
    {
        var folder = record.objType == ESceneObjType.Effect ? "fx/go" : "scene/go";
        var copy = new TemplateCopy(Art.Find<SceneObject>($"{folder}/{record.prefabName}"), root);
        copy.InitWithObjData(record);
        foreach (var material in copy.Materials) UseHighTexture(material);
        foreach (var emitter in copy.Object.GetAll<ParticleEmitter>()) emitter.Play();
        return copy.Object;
    }
}
