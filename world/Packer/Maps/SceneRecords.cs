/*
 * Computes each record afresh from the layout, so the methods can be called in any order. Info and
 * Lightmap need only the environment and the list of lightmaps. Tree and PrefabInfo also depend on
 * TemplateNames, the distinct templates of objects that aren't effects. PrefabInputs must name
 * what PrefabInfo reads, so change the two together.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Packing;

/// <summary>Derives the four records in scene/info from a layout.</summary>
sealed class SceneRecords(SceneLayout layout, SourceSet sources)
{
    readonly SceneEnvironment environment = layout.Environment;

    IEnumerable<string> TemplateNames =>
        layout.Objects.Where(static placed => !placed.IsEffect).Select(static placed => placed.Template).Distinct();

    /// <summary>The sources that <see cref="PrefabInfo"/> reads.</summary>
    public List<Source> PrefabInputs() =>
    [
        .. layout.Inputs,
        .. TemplateNames.Select(name => sources.FindAsset(SceneTemplate.IdOf(name))).OfType<Source>(),
        .. sources.OfKind("material.json"),
    ];

    /// <summary>
    /// Only lowTexIntensity is the same for every scene.
    /// </summary>
    public SceneInfo Info() => new()
    {
        fogColor = environment.FogColor,
        fogStartDistance = environment.FogStart,
        fogDamping = environment.FogDamping,
        followColor = environment.FollowColor,
        followEndDistance = environment.FollowEnd,
        followDamping = environment.FollowDamping,
        lowTexIntensity = 1,
    };

    /// <summary>
    /// The light's intensity is fixed at 1, so scenes can differ in brightness only through
    /// LightColor.
    /// </summary>
    public SceneLightmap.Stored Lightmap()
    {
        var light = new DirectionalLightVO
        {
            lightColor = environment.LightColor,
            angle = environment.LightRotation,
            cullingMask = (int)Layers.All,
            intensity = 1,
        };
        // One null per lightmap: a non-directional lightmap has no direction texture, but both
        // arrays keep the same length.
        var directional = new string?[layout.Lightmaps.Count];
        return new([.. layout.Lightmaps], directional, LightmapMode.NonDirectional, light, environment.FogColor);
    }

    /// <summary>
    /// Every template named by an object that isn't an effect must exist by now, because Find's
    /// result is used unchecked.
    /// </summary>
    public OCTree Tree()
    {
        // Counted once per template, however many objects use it. Effects are missing here, so
        // they get a count of 0 below and empty child arrays.
        var renderers = TemplateNames.ToDictionary(static name => name, name => SceneTemplate.Find(sources, name)!.RendererCount);
        var objects = layout.Objects
            .Select((placed, index) => Describe(placed, index, renderers.GetValueOrDefault(placed.Template))).ToList();
        // The root must enclose the objects before they are distributed, and the record must state
        // the same square that Build used.
        var (center, size) = SceneTreeBuilder.FindRootSquare(objects);
        return new OCTree
        {
            nearbyView = environment.NearbyView,
            distantView = environment.DistantView,
            rootCenter = center,
            rootSize = size,
            nodeArray = SceneTreeBuilder.Build(objects, center, size),
        };
    }

    /// <summary>
    /// Without a map, mapVO keeps its default value.
    /// </summary>
    public ScenePrefabInfo PrefabInfo(bool hasMap) => new()
    {
        PrefabAndDependResArray =
            [.. TemplateNames.Select(name => AssetDependencies.OfTemplate(sources, SceneTemplate.IdOf(name)))],
        mapVO = hasMap ? MapChart.Of(layout) : default,
    };

    static OCNodeObj Describe(PlacedObject placed, int index, int rendererCount)
    {
        // An object without a lightmap gets slot -1, with scale 1 and offset 0. The renderers
        // share their object's values: slot 2 with three renderers becomes [2, 2, 2].
        var (slot, scaleOffset) = placed.Lightmap ?? new LightmapUse(-1, new Vector4(1, 1, 0, 0));
        return new OCNodeObj
        {
            indexInTree = index,
            importantLevel = (int)placed.Importance,
            lightMapIndex = slot,
            lightMapOffset = scaleOffset,
            childLightmapIndexArray = [.. Enumerable.Repeat(slot, rendererCount)],
            childLightMapOffsetArray = [.. Enumerable.Repeat(scaleOffset, rendererCount)],
            ojInSceneName = placed.Template,
            prefabName = placed.Template,
            objType = placed.IsEffect ? ESceneObjType.Effect : ESceneObjType.StaticObj,
            rotation = placed.Rotation,
            scale = placed.Scale,
            boundCenter = placed.Position,
            boundMin = placed.Bounds.Min,
            boundMax = placed.Bounds.Max,
        };
    }
}
