using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Puts the triangles of a solid in the order in which a camera that looks down at it would meet them, from any side. What the
/// outside hides then fails the depth test instead of being painted over, which halves the pixels that the elder's hall paints.
/// </summary>
static class OutsideFirst
{
    /// <summary>The directions from the solid to the camera, which looks down at 40 degrees.</summary>
    static readonly Vector3[] views = [.. Enumerable.Range(0, 8).Select(static i =>
        Vector3.Transform(new Vector3(0, 0.64f, -0.77f), Matrix4x4.CreateRotationY(i * MathF.Tau / 8)))];

    /// <summary>Connected triangles stay together, because the vertices they share are then transformed only once.</summary>
    public static void Sort(MeshBuilder solid)
    {
        var (vertices, triangles) = (solid.Vertices, solid.Triangles.Chunk(3).ToList());
        var patches = new DisjointSets(vertices.Count);
        foreach (var triangle in triangles)
        {
            patches.Join(triangle[0], triangle[1]);
            patches.Join(triangle[0], triangle[2]);
        }
        var sorted = triangles.GroupBy(triangle => patches.Find(triangle[0])).OrderByDescending(NearnessOf).ToList();
        solid.Triangles.Clear();
        foreach (var patch in sorted) solid.Triangles.AddRange(patch.SelectMany(static triangle => triangle));

        // The mean over the views, weighted by how much of the patch each sees.
        float NearnessOf(IEnumerable<int[]> patch)
        {
            var (sum, seen) = (0f, 0f);
            foreach (var triangle in patch)
            {
                var (a, b, c) = (vertices[triangle[0]].Position, vertices[triangle[1]].Position, vertices[triangle[2]].Position);
                var facing = Vector3.Cross(b - a, c - a);
                foreach (var view in views)
                {
                    var area = Math.Max(0, Vector3.Dot(facing, view));
                    sum += area * Vector3.Dot(a + b + c, view) / 3;
                    seen += area;
                }
            }
            return seen > 0 ? sum / seen : float.MinValue;
        }
    }

    /// <summary>Items in sets that are joined pair by pair.</summary>
    sealed class DisjointSets(int count)
    {
        readonly int[] parents = [.. Enumerable.Range(0, count)];

        /// <summary>Returns the item that stands for the set.</summary>
        public int Find(int item)
        {
            while (parents[item] != item)
            {
                parents[item] = parents[parents[item]];
                item = parents[item];
            }
            return item;
        }

        public void Join(int first, int second) => parents[Find(second)] = Find(first);
    }
}
