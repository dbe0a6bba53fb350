using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>Decides from a scene's quadtree which objects are near a point on the ground, far from it, or out of view.</summary>
sealed class ViewTree
{
    const int TREE_ROOT_NODE_INDEX = 0;

    readonly QuadTree<SceneNode> sceneTree;
    readonly Action<OCNodeObj, SceneNodeState> setView;
    readonly float nearbyViewRadius, distantViewRadius, needUpdateDistance;

    /// <summary>The point of the last check, in world x and z.</summary>
    Vector2 toHandlePos;

    ViewTree(OCTree record, QuadTree<SceneNode> nodes, Action<OCNodeObj, SceneNodeState> setView)
    {
        sceneTree = nodes;
        this.setView = setView;
        nearbyViewRadius = record.nearbyView;
        distantViewRadius = record.distantView;
        needUpdateDistance = 0.7f * record.nearbyView;
    }

    /// <summary>Every object this close to the player is shown, however far the player has walked since the last check.</summary>
    public float CoveredRadius => distantViewRadius - needUpdateDistance;

    /// <summary>All objects, by node and then in list order.</summary>
    public IEnumerable<OCNodeObj> Objects =>
        sceneTree.GetNodeArray()!.SelectMany(static node => node!.inUse ? node.ObjInNode ?? [] : []);

    /// <summary>Returns null for a record that is not a complete tree of objects with unique indices.</summary>
    /// <param name="setView">Receives each object that a check examines, whether or not its view has changed.</param>
    public static ViewTree? Create(OCTree? record, Action<OCNodeObj, SceneNodeState> setView)
    {
        if (record?.nodeArray is not { Length: > 0 } nodes || nodes.Contains(null)) return null;
        var quadTree = new QuadTree<SceneNode>(OCTree.Height, nodes);
        if (quadTree.nodeCount == 0) return null;
        var tree = new ViewTree(record, quadTree, setView);
        var indices = new HashSet<int>();
        return tree.Objects.All(obj => obj is { indexInTree: >= 0 and < OCTree.MaxObjects } && indices.Add(obj.indexInTree))
            ? tree
            : null;
    }

    public bool IsCheckDue(Vector3 position) => Vector2.Distance(toHandlePos, position.OnGround()) >= needUpdateDistance;

    public void Check(Vector3 position)
    {
        toHandlePos = position.OnGround();
        CheckSceneNode(TREE_ROOT_NODE_INDEX, SceneNodeState.InsideNearbyView);
    }

    void CheckSceneNode(int index, SceneNodeState parentState)
    {
        var node = sceneTree[index]!;
        // The whole subtree went out of view at an earlier check.
        if (parentState == SceneNodeState.OutSideView && node.state == SceneNodeState.OutSideView) return;
        node.state = index == TREE_ROOT_NODE_INDEX ? parentState : ViewOf(node.boundMin, node.boundMax, parentState);
        if (node.inUse) CheckSceneObj(node);
        var firstChild = sceneTree.GetFirstChildIndex(index);
        if (firstChild < 0) return;
        for (var child = firstChild; child < firstChild + 4; child++) CheckSceneNode(child, node.state);
    }

    /// <summary>Important objects follow their node; the others are tested by their own rectangle.</summary>
    void CheckSceneObj(SceneNode node)
    {
        if (node.ObjInNode == null) return;
        var best = node.state == SceneNodeState.InsideNearbyView ? node.state : SceneNodeState.InsideDistantView;
        foreach (var obj in node.ObjInNode)
        {
            setView(obj, obj.importantLevel < (int)SceneObjLv.Middle ? node.state : ViewOf(obj.boundMin, obj.boundMax, best));
        }
    }

    /// <summary>Returns the view that a rectangle reaches into, but never a nearer one than <paramref name="best"/>.</summary>
    SceneNodeState ViewOf(Vector2 min, Vector2 max, SceneNodeState best)
    {
        var distance = Vector2.Distance(toHandlePos, Vector2.Clamp(toHandlePos, min, max));
        if (best == SceneNodeState.InsideNearbyView && distance <= nearbyViewRadius) return SceneNodeState.InsideNearbyView;
        if (best != SceneNodeState.OutSideView && distance <= distantViewRadius) return SceneNodeState.InsideDistantView;
        return SceneNodeState.OutSideView;
    }
}
