/*
 * Fills an AssetTypes registry, in one call to AddTo, with the types that can be read from
 * bundles. Plain records are added by type alone, two types bring their own Read method, and
 * components follow as a separate group.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Scene;
using Vorn.UI;

namespace Vorn.Resource;

/// <summary>Registers the game's record and component types stored in bundles. Used by the client and the packer.</summary>
public static class GameAssets
{
    public static void AddTo(AssetTypes types)
    {
        types.AddRecord<AnimatorAndDependRes>();
        types.AddRecord<CopyConfig>();
        types.AddRecord<EntityVO>();
        types.AddRecord<FxAndDepSO>();
        types.AddRecord<MatAndDependRes>();
        // Passes its own reader instead of using AddRecord. The name comes from nameof, so
        // renaming the class also changes the registered name.
        types.Add(nameof(NavmeshVOData), NavmeshVOData.Read);
        types.AddRecord<OCTree>();
        types.AddRecord<PartAsset>();
        // Its parts, such as PrefabAndDependRes and StateWithFX, don't derive from Asset and are
        // held inside it, so they have no line of their own.
        types.AddRecord<PropAsset>();
        types.AddRecord<SceneInfo>();
        types.Add(nameof(SceneLightmap), SceneLightmap.Read);
        types.AddRecord<ScenePrefabInfo>();
        types.AddRecord<StyleContent>();
        types.AddRecord<UIGroupVO>();
        types.AddComponent<StoryAudioNode>();
        types.AddComponent<StoryBgMuiceNode>();
        types.AddComponent<StoryCamNode>();
        types.AddComponent<StoryCreateActorNode>();
        types.AddComponent<StoryFxNode>();
        types.AddComponent<OverWriteInputField>();
        types.AddComponent<MaskImage>();
        types.AddComponent<GlowElement>();
        types.AddComponent<ProfileSceneObj>();
        types.AddComponent<LoopSceneGo>();
        types.AddComponent<FXFaceCam>();
        types.AddComponent<RotateGoInScene>();
        types.AddComponent<CircleShadow>();
    }
}
