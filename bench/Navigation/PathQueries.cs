/*
 * Races the game's path queries against native code on one baked navigation mesh. For short and
 * for long distances, Run takes a random walk over the mesh, and each pair of neighbouring points
 * becomes one path. Ours and Theirs both return the total number of corners, which has to agree
 * before the race starts.
 */
using System.Drawing;
using System.Numerics;
using System.Runtime.InteropServices;
using Vorn.Core;
using Vorn.Navigation;

namespace Vorn.Bench;

/// <summary>The game's path query, result queue included, against the same Detour calls made from native code.</summary>
static unsafe partial class PathQueries
{
    const int Paths = 200;
    const float FieldSize = 80;

    /// <summary>
    /// As an iterator, this keeps the mesh and query alive between results and disposes of them
    /// when the enumeration ends.
    /// </summary>
    public static IEnumerable<Result> Run()
    {
        using var mesh = NavMeshBaker.Bake(new RectangleF(0, 0, FieldSize, FieldSize), Floor)!.Reconstitute();
        using var query = new NavMeshQuery(mesh);
        var manager = new NavmeshManager();
        manager.InitializeQuery(mesh);
        foreach (var (name, stride) in new[] { ("up to 8 m", 8), ("across the map", FieldSize) })
        {
            var points = RandomWalk(query, stride);
            // Compares only the sums of the corners, not the corners themselves.
            if (Ours(manager, points) != Theirs(query, points)) throw new InvalidOperationException("The paths differ.");
            var race = new Race(
                $"{Paths} paths {name} vs Detour from C", 1.2, () => Ours(manager, points), () => Theirs(query, points));
            foreach (var result in race.Run()) yield return result;
        }
    }

    /// <summary>Rolling ground with a rock every 7 m.</summary>
    static float? Floor(Vector2 point) =>
        new Vector2((point.X % 7) - 3.5f, (point.Y % 7) - 3.5f).Length() < 1.3f
            ? null
            : MathF.Sin(point.X / 9) + MathF.Cos(point.Y / 7);

    static Vector3[] RandomWalk(NavMeshQuery query, float stride)
    {
        var random = new Random(1);
        List<Vector3> points = [query.FindNearest(new Vector3(FieldSize / 2, 0, FieldSize / 2))!.Value];
        // One point more than there are paths: 201 points bound 200 paths.
        while (points.Count <= Paths)
        {
            // Each axis gets at most half the stride times the root of 2, so the longest step,
            // along a diagonal, is the stride itself: with 8, that is 5.66 on both axes.
            var step = new Vector3(random.NextSingle() - 0.5f, 0, random.NextSingle() - 0.5f) * stride * MathF.Sqrt(2);
            // A step that finds no ground nearby is dropped and drawn anew, so the points stay on
            // the mesh.
            if (query.FindNearest(points[^1] + step) is { } next) points.Add(next);
        }
        return [.. points];
    }

    static int Ours(NavmeshManager manager, Vector3[] points)
    {
        var corners = 0;
        for (var i = 1; i < points.Length; i++) corners += manager.GeneratePath(points[i - 1], points[i]).Count;
        return corners;
    }

    static int Theirs(NavMeshQuery query, Vector3[] points)
    {
        // Pinned so that the collector can't move the array during the call. A Vector3 is three
        // floats in a row, so native code can read the points as 603 floats. One call covers all
        // paths, which keeps the cost of crossing into native code small.
        fixed (Vector3* first = points) return FindPaths(query, (float*)first, points.Length);
    }

    [LibraryImport("vorn-bench-paths", EntryPoint = "find_paths")]
    private static partial int FindPaths(NavMeshQuery query, float* points, int pointCount);
}
