using Vorn.Core;
using Vorn.Engine;
using Vorn.Scene;
using Vorn.UI;

namespace Vorn.Resource;

/// <summary>The records and components of this game that bundles hold. The client and the packer add them.</summary>
public static class GameAssets
{
    public static void AddTo(AssetTypes types)
    {
        types.AddRecord<AnimatorAndDependRes>();
        types.AddRecord<MatAndDependRes>();
        types.AddRecord<PartAsset>();
        types.AddRecord<SceneInfo>();
        types.AddRecord<StyleContent>();
        types.AddRecord<UIGroupVO>();
        types.AddComponent<OverWriteInputField>();
        types.AddComponent<MaskImage>();
        types.AddComponent<GlowElement>();
    }
}
