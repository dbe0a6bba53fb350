using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// A complete quadtree stored in one array, level by level; the root is level 1. It only does index arithmetic: the nodes'
/// bounds are up to the caller. Index queries return -1 when there is no such node.
/// </summary>
public sealed class QuadTree<T> where T : class
{
    public const int kMaxTreeHeight = 6;
    public const int kDefaultTreeHeight = 4;
    public const int kNodeMaxCount = 1_398_101;

    readonly T?[]? m_node;

    /// <summary>Creates a tree whose nodes are all null.</summary>
    public QuadTree(int height)
    {
        if (height > kMaxTreeHeight)
        {
            App.Current.Log.Error("[四叉树] 创建的四叉树过深.");
            return;
        }
        this.height = Math.Max(height, 1);
        nodeCount = s_cacheNodeCount[this.height];
        m_node = new T?[nodeCount];
    }

    /// <summary>Uses the array without copying it. A length that does not match the height leaves the tree empty.</summary>
    public QuadTree(int height, T?[] nodeArray)
    {
        if (height > kMaxTreeHeight)
        {
            App.Current.Log.Error($"[四叉树] 创建的四叉树过深. (树深度:{height})");
            return;
        }
        var expected = s_cacheNodeCount[Math.Max(height, 0)];
        if (nodeArray.Length != expected)
        {
            App.Current.Log.Error(
                $"[四叉树] 节点长度与深度对不上. (树深度:{height} 期望节点长度:{expected} 实际节点长度:{nodeArray.Length})");
            return;
        }
        this.height = Math.Max(height, 1);
        nodeCount = expected;
        m_node = nodeArray;
    }

    /// <summary>The number of levels; 0 for a tree that could not be built.</summary>
    public int height { get; }

    public int nodeCount { get; }

    /// <summary>Element k is the node count of a tree with k levels, and so the first index of level k + 1.</summary>
    static ReadOnlySpan<int> s_cacheNodeCount =>
        [0, 1, 5, 21, 85, 341, 1_365, 5_461, 21_845, 87_381, 349_525, kNodeMaxCount];

    /// <summary>Element k is the node count of level k + 1.</summary>
    static ReadOnlySpan<int> s_cachePow4 => [1, 4, 16, 64, 256, 1_024, 4_096, 16_384, 65_536, 262_144, 1_048_576];

    public T? this[int i]
    {
        get => Check(i) ? m_node![i] : null;
        set
        {
            if (Check(i)) m_node![i] = value;
        }
    }

    public T?[]? GetNodeArray() => m_node;

    public int GetBeginIndex(int height) => HasLevel(height) ? s_cacheNodeCount[height - 1] : -1;

    public int GetNodeCount(int assignHeight) => HasLevel(assignHeight) ? s_cachePow4[assignHeight - 1] : -1;

    /// <summary>The level that a node is on.</summary>
    public int GetNodeHeight(int nodeIndex)
    {
        if (!Has(nodeIndex)) return -1;
        var level = 1;
        while (nodeIndex >= s_cacheNodeCount[level]) level++;
        return level;
    }

    public int GetParentIndex(int nodeIndex) => nodeIndex > 0 && Has(nodeIndex) ? (nodeIndex - 1) / 4 : -1;

    /// <summary>The index of the first of four consecutive children.</summary>
    public int GetFirstChildIndex(int nodeIndex)
    {
        var first = (4 * nodeIndex) + 1;
        return Has(nodeIndex) && Has(first) ? first : -1;
    }

    /// <summary>A node's index among its siblings, from 0 to 3; 1 for the root.</summary>
    public int GetNodeIndexInParent(int nodeIndex)
    {
        if (nodeIndex == 0) return 1;
        return Has(nodeIndex) ? (nodeIndex - 1) % 4 : -1;
    }

    bool Check(int index)
    {
        if (Has(index)) return true;
        App.Current.Log.Error($"[四叉树] 索引超出范围 - index:{index}");
        return false;
    }

    bool Has(int index) => (uint)index < (uint)nodeCount;

    bool HasLevel(int level) => level >= 1 && level <= height;
}
