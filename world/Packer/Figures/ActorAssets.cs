using Vorn.Core;

namespace Vorn.Packing;

/// <summary>The paths at which the game looks for an actor's assets, and the records that lead it from one to the next.</summary>
static class ActorAssets
{
    public const string PartPrefix = "actor/part/part_";

    const string DefaultState = "idle";

    public static string BoneTemplateId(string skeleton) => $"actor/go/bone_{skeleton}";

    public static string ControllerId(string skeleton) => $"actor/animator/atrl_charactor_{skeleton}";

    public static string ClipId(string skeleton, string state) => $"actor/ani/{skeleton}_{state}";

    public static string MeshId(string name) => $"actor/mesh/{name}";

    public static string MaterialId(string name) => $"actor/mat/{name}";

    /// <summary>Adds the controller and its reference record. The caller adds the clips, at <see cref="ClipId"/>.</summary>
    public static void EmitAnimator(SourceSet sources, Source origin, string skeleton, IReadOnlyCollection<string> states)
    {
        if (!states.Contains(DefaultState)) throw new SourceException($"This skeleton needs a clip '{DefaultState}'.");
        var id = ControllerId(skeleton);
        var controller = AssetJson.Controller(states, DefaultState, state => ClipId(skeleton, state));
        sources.EmitJson($"{id}.controller.json", origin, controller);
        sources.EmitRecord($"actor/animatorref/{Path.GetFileName(id)}", origin, () => new AnimatorAndDependRes
        {
            aniClipArray = [.. states.Select(state => ClipId(skeleton, state) + PlainBundle.Extension)],
        });
    }

    /// <summary>Adds a part's records. The caller adds the mesh and the material of the same name.</summary>
    public static void EmitPart(SourceSet sources, Source origin, string name)
    {
        sources.EmitRecord($"actor/matref/{name}", origin, () => AssetDependencies.OfMaterial(sources, MaterialId(name)));
        sources.EmitRecord(PartPrefix + name, origin, () => new PartAsset { meshName = name, matName = name });
    }
}
