using System.Numerics;
using Vorn.Core;

namespace Vorn.Scene;

/// <summary>Sorts object records into a scene's quadtree. Needs no running engine, so the packer uses it too.</summary>
static class SceneTreeBuilder
{
    /// <summary>The square around the smallest rectangle that holds all objects and the world origin.</summary>
    public static (Vector2 Center, float Size) FindRootSquare(IEnumerable<OCNodeObj> objects)
    {
        var (min, max) = (Vector2.Zero, Vector2.Zero);
        foreach (var item in objects)
        {
            min = Vector2.Min(min, item.boundMin);
            max = Vector2.Max(max, item.boundMax);
        }
        return ((min + max) / 2, Math.Max(max.X - min.X, max.Y - min.Y));
    }

    /// <summary>Puts each object into the deepest node that contains it, or else into the root.</summary>
    public static SceneNode[] Build(IEnumerable<OCNodeObj> objects, Vector2 rootCenter, float rootSize)
    {
        var tree = new QuadTree<SceneNode>(OCTree.Height);
        var half = new Vector2(rootSize / 2);
        tree[0] = new SceneNode { boundMin = rootCenter - half, boundMax = rootCenter + half };
        for (var index = 1; index < tree.nodeCount; index++) tree[index] = CreateChild(tree, index);
        foreach (var item in objects)
        {
            var node = tree[Math.Max(FindSuitableNode(tree, 0, item), 0)]!;
            (node.ObjInNode ??= []).Add(item);
            node.inUse = true;
        }
        return tree.GetNodeArray()!;
    }

    static SceneNode CreateChild(QuadTree<SceneNode> tree, int index)
    {
        var parent = tree[tree.GetParentIndex(index)]!;
        var (min, max, center) = (parent.boundMin, parent.boundMax, (parent.boundMin + parent.boundMax) / 2);
        var quadrant = tree.GetNodeIndexInParent(index);
        var (isHighX, isHighZ) = (quadrant is 1 or 3, quadrant is 0 or 1);
        return new SceneNode
        {
            indexInTree = index,
            indexInParent = quadrant,
            heightInTree = tree.GetNodeHeight(index),
            boundMin = new Vector2(isHighX ? center.X : min.X, isHighZ ? center.Y : min.Y),
            boundMax = new Vector2(isHighX ? max.X : center.X, isHighZ ? max.Y : center.Y),
        };
    }

    /// <summary>Returns -1 if the object is not inside the node.</summary>
    static int FindSuitableNode(QuadTree<SceneNode> tree, int index, OCNodeObj item)
    {
        var node = tree[index]!;
        var isInside = Vector2.GreaterThanOrEqualAll(item.boundMin, node.boundMin) &&
            Vector2.LessThanOrEqualAll(item.boundMax, node.boundMax);
        if (!isInside) return -1;
        var firstChild = tree.GetFirstChildIndex(index);
        for (var i = 0; firstChild >= 0 && i < 4; i++)
        {
            if (FindSuitableNode(tree, firstChild + i, item) is >= 0 and var found) return found;
        }
        return index;
    }
}
