/*
 * Checks QuadTree, a full tree with four children per node, kept in one array level by level from
 * the root at 0. Levels count from 1, and -1 stands for no such node or level. A rejected height
 * or array is logged as an error and leaves a tree without nodes, so the tests also read
 * stage.Errors.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class QuadTreeTests : IDisposable
{
    readonly GameStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// With h levels there are (4^h - 1) / 3 nodes, so 4 levels give 85. A height of -1 is raised
    /// to 1.
    /// </summary>
    [Theory]
    [InlineData(-1, 1, 1)]
    [InlineData(1, 1, 1)]
    [InlineData(4, 4, 85)]
    [InlineData(6, 6, 1365)]
    [InlineData(7, 0, 0)]
    public void A_tree_has_the_nodes_of_all_its_levels(int requested, int height, int nodes)
    {
        var tree = new QuadTree<string>(requested);
        Assert.Equal((height, nodes), (tree.height, tree.nodeCount));
        Assert.Equal(nodes, tree.GetNodeArray()?.Length ?? 0);
        Assert.Equal(requested > 6 ? ["[四叉树] 创建的四叉树过深."] : [], stage.Errors);
    }

    [Fact]
    public void Nodes_are_indexed_level_by_level()
    {
        var tree = new QuadTree<string>(3);
        Assert.Equal([-1, 0, 1, 5, -1], Enumerable.Range(0, 5).Select(tree.GetBeginIndex));
        Assert.Equal([-1, 1, 4, 16, -1], Enumerable.Range(0, 5).Select(tree.GetNodeCount));

        // Index, level, parent, first child, index among siblings.
        (int, int, int, int, int)[] nodes =
        [
            (-2, -1, -1, -1, -1), (0, 1, -1, 1, 1), (1, 2, 0, 5, 0), (4, 2, 0, 17, 3),
            (5, 3, 1, -1, 0), (7, 3, 1, -1, 2), (20, 3, 4, -1, 3), (21, -1, -1, -1, -1), (int.MaxValue, -1, -1, -1, -1),
        ];
        // The first child is at 4i + 1 and the parent at (i - 1) / 4: node 4 has 17, and 20 leads
        // back to 4. For int.MaxValue, 4i + 1 would overflow.
        Assert.Equal(nodes, nodes.Select(node => node.Item1).Select(i => (i, tree.GetNodeHeight(i), tree.GetParentIndex(i),
            tree.GetFirstChildIndex(i), tree.GetNodeIndexInParent(i))));
    }

    [Fact]
    public void Array_is_accepted_only_if_its_length_matches_the_height()
    {
        var nodes = new string[21];
        // The tree works on the caller's array, so this write shows in nodes.
        var tree = new QuadTree<string>(3, nodes) { [20] = "last" };
        Assert.Equal("last", nodes[20]);
        Assert.Same(nodes, tree.GetNodeArray());

        Assert.Equal(0, new QuadTree<string>(2, nodes).nodeCount);
        // Depth is checked before length, so only one error follows.
        Assert.Equal(0, new QuadTree<string>(9, nodes).nodeCount);
        Assert.Equal(
            ["[四叉树] 节点长度与深度对不上. (树深度:2 期望节点长度:5 实际节点长度:21)", "[四叉树] 创建的四叉树过深. (树深度:9)"], stage.Errors);
    }

    [Fact]
    public void Out_of_range_index_is_logged_and_has_no_value()
    {
        // Two levels have indexes 0 to 4, so this write is dropped and logged.
        var tree = new QuadTree<string>(2) { [5] = "lost" };
        Assert.Null(tree[5]);
        Assert.Null(tree[-1]);
        Assert.Equal([5, 5, -1], stage.Errors.Select(line => int.Parse(line.Split("index:")[1])));
    }
}
