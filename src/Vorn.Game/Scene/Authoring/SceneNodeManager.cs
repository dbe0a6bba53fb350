/*
 * Turns the objects placed in the open world into a quadtree record. MakeSceneTree collects and
 * tidies the objects, converts each to a record, sorts the records into nodes, logs how well the
 * tree is filled, and copies the result into ocTree. Set ocTree and the two view distances before
 * the call, and also rootCenter and rootSize unless they are to be derived. The steps share their
 * results through the properties, so their order matters.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static System.FormattableString;

namespace Vorn.Scene;

/// <summary>An authoring tool: makes a tree record from the objects placed under "[Scene]" and "[Effect]".</summary>
public sealed class SceneNodeManager
{
    public static SceneNodeManager instance => Shared.Of<SceneNodeManager>();

    /// <summary>True derives the root square from the objects; false uses the stored centre and size.</summary>
    public bool useDefaultSceneTree { get; set; }

    public float nearbyView { get; set; }

    public float distantView { get; set; }

    /// <summary>
    /// The side length of the root square: 100 around a centre of 0 spans -50 to 50 on both axes.
    /// Overwritten when the square is derived from the objects.
    /// </summary>
    public float rootSize { get; set; }

    public Vector2 rootCenter { get; set; }

    public QuadTree<SceneNode>? sceneTree { get; set; }

    /// <summary>
    /// Refilled on each run. An object's position in this list becomes its indexInTree.
    /// </summary>
    public List<SceneObject> objList { get; set; } = [];

    /// <summary>The record to save into.</summary>
    public OCTree? ocTree { get; set; }

    static Log Log => App.Current.Log;

    public void MakeSceneTree(bool useDefaultSceneTree)
    {
        this.useDefaultSceneTree = useDefaultSceneTree;
        // Must precede the conversion, which reads the list, the shortened names and the lightmap
        // values that this step sets.
        CheckScene();
        // Made a list because the records are read more than once; a lazy query would convert the
        // objects anew for each pass.
        var records = objList.Select(ConvertSceneObjToNodeObj).ToList();
        if (useDefaultSceneTree)
        {
            var (center, size) = SceneTreeBuilder.FindRootSquare(records);
            rootCenter = center;
            rootSize = size;
        }
        var nodes = SceneTreeBuilder.Build(records, rootCenter, rootSize);
        sceneTree = new QuadTree<SceneNode>(OCTree.Height, nodes);
        VerifySceneTree(nodes, records.Count);
        SaveSceneTree(nodes);
    }

    public void LoadSceneTree() { }

    /// <summary>The engine has no colliders, so there are none to remove.</summary>
    void CheckScene()
    {
        FindAllGO();
        foreach (var placed in objList)
        {
            // Cuts a copy's number, so "tree01 (3)" becomes "tree01". This renames the placed
            // object itself, not just its record.
            placed.Name = placed.Name.Split(' ')[0];
            MoveLMFromMRToSMR(placed);
        }
    }

    /// <summary>Each direct child of a root is one placed template or effect.</summary>
    void FindAllGO()
    {
        var (statics, effects) = (ChildrenOf("[Scene]"), ChildrenOf("[Effect]"));
        objList.Clear();
        objList.AddRange(statics.Concat(effects).Select(static child => child.Object));
        Log.Info($"场景物体数目:{objList.Count}  物件：{statics.Count} 特效:{effects.Count}");

        static IReadOnlyList<Transform> ChildrenOf(string root) => App.Current.World.Find(root)?.Transform.Children ?? [];
    }

    /// <summary>
    /// Copies the lightmap index and offset of the first plain mesh renderer to the first skinned
    /// one. An object that lacks either kind is left as it is.
    /// </summary>
    static void MoveLMFromMRToSMR(SceneObject placed)
    {
        if (placed.Name.Contains("chuansong")) Log.Info(placed.Name);
        var renderers = placed.GetAll<Renderer>();
        if (renderers.Find(static renderer => renderer is SkinnedMeshRenderer) is not { } skinned) return;
        if (renderers.Find(static renderer => renderer is MeshRenderer) is not { } plain) return;
        skinned.LightmapIndex = plain.LightmapIndex;
        skinned.LightmapScaleOffset = plain.LightmapScaleOffset;
        Log.Info(Invariant($"{placed.Name}设置光照贴图成功：{plain.LightmapIndex}   {plain.LightmapScaleOffset}"));
    }

    static OCNodeObj ConvertSceneObjToNodeObj(SceneObject placed, int index)
    {
        var (transform, own, renderers) = (placed.Transform, placed.Get<Renderer>(), placed.GetAll<Renderer>());
        // Joins the boxes of all renderers: (0,0,0)-(2,1,2) and (1,0,-1)-(3,4,1) give
        // (0,0,-1)-(3,4,2). Without a renderer, the box shrinks to the object's position.
        var (min, max) = renderers.Select(static renderer => renderer.Bounds)
            .DefaultIfEmpty((transform.Position, transform.Position))
            .Aggregate(static (all, next) => (Vector3.Min(all.Item1, next.Item1), Vector3.Max(all.Item2, next.Item2)));
        // A copy is named after its template, with a suffix in brackets.
        var template = placed.Name.Split('(')[0];
        // The layer is a bit mask, so its trailing zeros give the layer number: 256 gives 8.
        // Without a renderer of its own, the object gets lightmap index -1. The type follows from
        // the name's "fx" prefix, not from the root it was found under, and boundCenter is the
        // object's position, not the middle of its box.
        return new OCNodeObj
        {
            indexInTree = index,
            importantLevel = OCNodeObj.ChangeLayerIDToImportance(BitOperations.TrailingZeroCount((int)placed.Layer)),
            lightMapIndex = own?.LightmapIndex ?? -1,
            lightMapOffset = own?.LightmapScaleOffset ?? default,
            childLightmapIndexArray = [.. renderers.Select(static renderer => renderer.LightmapIndex)],
            childLightMapOffsetArray = [.. renderers.Select(static renderer => renderer.LightmapScaleOffset)],
            ojInSceneName = placed.Name,
            prefabName = template,
            objType = template.StartsWith("fx", StringComparison.OrdinalIgnoreCase)
                ? ESceneObjType.Effect
                : ESceneObjType.StaticObj,
            rotation = transform.Rotation,
            scale = transform.LocalScale,
            boundCenter = transform.Position,
            boundMin = min.OnGround(),
            boundMax = max.OnGround(),
        };
    }

    /// <summary>
    /// Only logs figures; a poor result doesn't stop the save.
    /// </summary>
    static void VerifySceneTree(SceneNode[] nodes, int objectCount)
    {
        for (var level = 1; level <= OCTree.Height; level++)
        {
            var ofLevel = Array.FindAll(nodes, node => node.heightInTree == level);
            var (inUse, count) = (ofLevel.Count(static node => node.inUse), ofLevel.Length);
            Log.Info(Invariant($"[验证] 场景树分级 -  深度:{level}  节点使用比例：{inUse}/{count}  节点使用率:{Ratio(inUse, count)}"));
        }
        var used = nodes.Count(static node => node.inUse);
        // Used nodes per object: 10 objects in 4 nodes give 0.4, and 1 means that no two objects
        // share a node.
        var usage = Ratio(used, objectCount);
        Log.Info(Invariant($"[验证] 场景树整体 - 节点使用比例:{used}/{objectCount}  <color=yellow>节点使用率:{usage} (理想值:1)</color>"));
        var mean = Ratio(objectCount, nodes.Length);
        // The negated mean distance from the average load: 4 nodes holding 4, 0, 0 and 0 objects
        // have a mean of 1 and give -1.5. Subtracting from 0 avoids a negative zero in the log.
        var evenness = 0 - nodes.Average(node => Math.Abs((node.ObjInNode?.Count ?? 0) - mean));
        Log.Info(Invariant($"[验证] 场景树整体 - <color=cyan>节点均匀率:{evenness} (理想值:0)</color>"));

        // Returns 0 for an empty whole, so that a scene without objects doesn't log NaN.
        static float Ratio(int part, int whole) => whole == 0 ? 0 : (float)part / whole;
    }

    void SaveSceneTree(SceneNode[] nodes)
    {
        // Without a record nothing is stored, though sceneTree and the root square have already
        // been replaced.
        if (ocTree == null)
        {
            Log.Error("保存场景信息失败，请重新加载场景信息!");
            return;
        }
        ocTree.rootCenter = rootCenter;
        ocTree.rootSize = rootSize;
        ocTree.nodeArray = nodes;
        ocTree.nearbyView = nearbyView;
        ocTree.distantView = distantView;
        Log.Info("场景信息保存成功.");
    }
}
